#pragma once

#include "ui/controls/Button.h"

#include <QPainter>
#include <QStyleOption>

// Push buttons, tool buttons, check boxes and radio buttons.
namespace Buttons {

/// The face of everything that opens or does something when pressed.
void drawFace(QPainter& painter, const QStyleOption& option, Button::Kind kind = Button::Kind::secondary);
/// Only whoever moves by keyboard needs to see where it is.
bool showsFocus(QStyle::State state);
/// Whether a control that paints itself shows that it has the keyboard.
bool showsFocus(const QWidget& control);

/// Shows where the keyboard is, inside the control's edge: in the accent colour, or in white on a filled one.
void drawFocus(QPainter& painter, const QRectF& rect, qreal radius, bool isFilled);

void drawBevel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget);
void drawLabel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget);
void drawToolLabel(QPainter& painter, const QStyleOptionToolButton& option);
void drawCheckBox(QPainter& painter, const QStyleOption& option);
void drawRadioButton(QPainter& painter, const QStyleOption& option);

} // namespace Buttons
