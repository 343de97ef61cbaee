#pragma once

#include <QPainter>
#include <QStyleOption>

// Draws what shows a position or a percentage: scroll bars, sliders, and progress bars.
namespace Bars {

constexpr int scrollBarExtent = 10;

void drawScrollBar(QPainter& painter, const QStyleOptionSlider& option);
QRect scrollBarPart(const QStyleOptionSlider& option, QStyle::SubControl part);

void drawSlider(QPainter& painter, const QStyleOptionSlider& option, const QRect& handle);

void drawProgress(QPainter& painter, const QStyleOptionProgressBar& option, const QWidget* widget);

} // namespace Bars
