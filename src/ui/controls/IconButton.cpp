#include "ui/controls/IconButton.h"

IconButton::IconButton(Symbol symbol, const QString& name, DynamicColor color)
{
    setIcon(::icon(symbol, color));
    setToolTip(name);
    setAccessibleName(name);
}
