#pragma once

#include "ui/controls/Button.h"
#include "ui/Symbol.h"

/// A button that shows a symbol alone. Its name appears under a resting pointer and is what a screen reader says.
class IconButton : public Button
{
    Q_OBJECT

public:
    IconButton(Symbol symbol, const QString& name, DynamicColor color = Theme::Color::iconDefault);
};
