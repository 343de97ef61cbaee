#pragma once

#include "ui/controls/Button.h"
#include "ui/Symbol.h"

/// A button that is only a symbol. Its name is shown as a tooltip, and read out by screen readers.
class IconButton : public Button
{
    Q_OBJECT

public:
    IconButton(Symbol symbol, const QString& name, DynamicColor color = Theme::Color::iconDefault);
};
