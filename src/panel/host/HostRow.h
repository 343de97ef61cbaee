#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// A card row for more than fits in a `SettingsRow`: a symbol, several lines of text, and controls at the end.
class HostRow : public QWidget
{
public:
    HostRow(Symbol symbol, const QList<QWidget*>& lines, const QList<QWidget*>& controls = {},
            DynamicColor color = Theme::Color::iconDefault);
};
