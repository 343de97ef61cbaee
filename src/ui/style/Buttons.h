#pragma once

#include "ui/controls/Button.h"

#include <QPainter>
#include <QStyleOption>

// Draws push buttons, tool buttons, checkboxes, and radio buttons.
namespace Buttons {

/// Draws the background of anything that opens or does something when it's clicked.
void drawFace(QPainter& painter, const QStyleOption& option, Button::Kind kind = Button::Kind::secondary);
/// The focus is only shown to people who navigate with the keyboard.
bool showsFocus(QStyle::State state);
/// Whether a control that paints itself should show that it has the keyboard focus.
bool showsFocus(const QWidget& control);

/// Draws the focus ring inside the control's edge, in the accent color, or in white on a filled control.
void drawFocus(QPainter& painter, const QRectF& rect, qreal radius, bool isFilled);

void drawBevel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget);
void drawLabel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget);
void drawToolLabel(QPainter& painter, const QStyleOptionToolButton& option);
void drawCheckBox(QPainter& painter, const QStyleOption& option);
void drawRadioButton(QPainter& painter, const QStyleOption& option);

} // namespace Buttons
