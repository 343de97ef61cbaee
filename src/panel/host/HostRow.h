#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// A row in a card that has more than a `SettingsRow`: a symbol, several lines of text, and controls after them.
class HostRow : public QWidget
{
public:
    HostRow(Symbol symbol, const QList<QWidget*>& lines, const QList<QWidget*>& controls = {},
            DynamicColor color = Theme::Color::iconDefault);
};
