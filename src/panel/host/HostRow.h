#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// A row of a card that says more than a `SettingsRow`: a symbol, lines below each other, and controls behind them.
class HostRow : public QWidget
{
public:
    HostRow(Symbol symbol, const QList<QWidget*>& lines, const QList<QWidget*>& controls = {},
            DynamicColor color = Theme::Color::iconDefault);
};
