#pragma once

#include "ui/Symbol.h"

#include <QToolButton>

/// A button that shows a symbol alone. Its name appears under a resting pointer and is what a screen reader says.
class IconButton : public QToolButton
{
    Q_OBJECT

public:
    IconButton(Symbol symbol, const QString& name, DynamicColor color = Theme::Color::iconDefault);
};
