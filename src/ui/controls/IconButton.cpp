/*
 * Builds a tool button with an empty text, which is why it needs an accessible name.
 */
#include "ui/controls/IconButton.h"

IconButton::IconButton(Symbol symbol, const QString& name, DynamicColor color) : Button({}, Kind::tool)
{
    setIcon(::icon(symbol, color));
    setToolTip(name);
    setAccessibleName(name);
}
