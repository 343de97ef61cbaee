#pragma once

#include <QPainter>
#include <QStyleOption>

// What shows a place or a share: scroll bars, sliders, progress.
namespace Bars {

constexpr int scrollBarExtent = 10;

void drawScrollBar(QPainter& painter, const QStyleOptionSlider& option);
QRect scrollBarPart(const QStyleOptionSlider& option, QStyle::SubControl part);

void drawSlider(QPainter& painter, const QStyleOptionSlider& option, const QRect& handle);

void drawProgress(QPainter& painter, const QStyleOptionProgressBar& option, const QWidget* widget);

} // namespace Bars
