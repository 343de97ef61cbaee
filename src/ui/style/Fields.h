#pragma once

#include <QPainter>
#include <QStyleOption>

// Draws line edits, text areas, combo boxes, and spin boxes.
namespace Fields {

constexpr int arrowWidth = 28;

void drawPanel(QPainter& painter, const QStyleOption& option);
void drawComboBox(QPainter& painter, const QStyleOptionComboBox& option);
void drawComboBoxLabel(QPainter& painter, const QStyleOptionComboBox& option);
void drawSpinBox(QPainter& painter, const QStyleOptionSpinBox& option);

QRect comboBoxPart(const QStyleOptionComboBox& option, QStyle::SubControl part);
QRect spinBoxPart(const QStyleOptionSpinBox& option, QStyle::SubControl part);

} // namespace Fields
