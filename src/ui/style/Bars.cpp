/*
 * Paints scroll bars, sliders, and progress bars from Qt's style options, and works out where the
 * parts of a scroll bar lie. Sliders and progress bars both get a thin centered bar from `groove`
 * and lay a filled part over it. A slider's handle rectangle comes from the caller, whereas the
 * scroll bar code asks `scrollBarPart` for its own. What outlives a paint is a timer attached to a
 * progress bar's widget, which requests the next frame as long as there's no range to measure
 * progress against.
 */
#include "ui/style/Bars.h"

#include "base/Task.h"
#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QDateTime>
#include <QSlider>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {

constexpr int thickness = 4;

/// The visible bar, which is as long as the rectangle but thinner.
QRectF groove(const QRect& rect, Qt::Orientation orientation)
{
    QRectF groove(rect);
    if (orientation == Qt::Horizontal) {
        groove.setHeight(thickness);
        // Dividing whole numbers keeps the bar on pixel boundaries: in a rectangle that's 18 high,
        // it starts (18 - 4) / 2 = 7 pixels below the top.
        groove.moveTop(rect.top() + (rect.height() - thickness) / 2);
    } else {
        groove.setWidth(thickness);
        groove.moveLeft(rect.left() + (rect.width() - thickness) / 2);
    }
    return groove;
}

/// Draws a dot on the bar for each value that can be selected.
void drawStops(QPainter& painter, const QStyleOptionSlider& option, const QRect& handle, const QRectF& bar)
{
    const bool isHorizontal = option.orientation == Qt::Horizontal;
    const int size = isHorizontal ? handle.width() : handle.height();
    // The handle's center can't reach the ends of the control, so the dots span the length minus
    // one handle and start half a handle in. With a width of 118, a handle of 18, and values from
    // 0 to 10, the dot for 5 is at 9 + 50 = 59.
    const int length = (isHorizontal ? option.rect.width() : option.rect.height()) - size;
    // The interval has to be positive or this wouldn't end, which `drawSlider` checks before the
    // call. Counting starts at the minimum, so the maximum has a dot only if the interval divides
    // the range: 0 to 10 in steps of 4 gives 0, 4, and 8.
    for (int value = option.minimum; value <= option.maximum; value += option.tickInterval) {
        const int position = size / 2 + QStyle::sliderPositionFromValue(option.minimum, option.maximum, value, length,
                                                                        option.upsideDown);
        const QPointF center = isHorizontal ? QPointF(option.rect.left() + position, bar.center().y())
                                            : QPointF(bar.center().x(), option.rect.top() + position);
        Shapes::box(painter, QRectF(center - QPointF(3, 3), QSizeF(6, 6)), 3, Theme::Color::switchOff);
    }
}

/// Keeps the bar's animation going while it's visible.
void keepAnimating(QWidget* bar)
{
    // Without a widget there's nothing to repaint, so the bar stays at the frame that was just
    // drawn.
    if (!bar)
        return;
    // Looking the timer up by name lets later paints reuse it instead of adding another. The bar
    // is its parent and deletes it.
    auto* timer = bar->findChild<QTimer*>(u"busy"_s, Qt::FindDirectChildrenOnly);
    if (!timer) {
        timer = new SingleShotTimer(bar);
        timer->setObjectName(u"busy"_s);
        QObject::connect(timer, &QTimer::timeout, bar, qOverload<>(&QWidget::update));
    }
    // The timeout requests a repaint, and that paint comes back here to start the next 30 ms. Once
    // the bar isn't painted anymore or has a range, nothing here starts the timer again.
    timer->start(30);
}

} // namespace

void Bars::drawScrollBar(QPainter& painter, const QStyleOptionSlider& option)
{
    // There's nothing to scroll, so the area stays blank.
    if (option.minimum == option.maximum)
        return;
    const bool isPressed =
        option.state & QStyle::State_Sunken && option.activeSubControls == QStyle::SC_ScrollBarSlider;
    const bool isNear = isPressed || option.state & QStyle::State_MouseOver;
    // The margin across the bar makes the handle thicker under the pointer: in a bar of 10 pixels
    // it grows from 10 - 2 * 3 = 4 to 10 - 2 * 2 = 6.
    const qreal margin = isNear ? 2 : 3;
    const bool isHorizontal = option.orientation == Qt::Horizontal;
    const QRectF slider = QRectF(scrollBarPart(option, QStyle::SC_ScrollBarSlider))
                              .adjusted(isHorizontal ? 2 : margin, isHorizontal ? margin : 2,
                                        isHorizontal ? -2 : -margin, isHorizontal ? -margin : -2);
    Shapes::box(painter, slider, qMin(slider.width(), slider.height()) / 2,
                Theme::Color::scrollHandle.withOpacity(isPressed ? 0.55
                                                       : isNear  ? 0.45
                                                                 : 0.28));
}

// Splits the bar into the space before the handle, the handle, and the space after it, measured
// along the bar. For a length of 200, a range of 0 to 300, a page of 100, and position 150, the
// handle is 100 * 200 / 400 = 50 long, unless the minimum length is greater. It starts in the
// middle of the 150 free pixels, so the parts are 0 to 75, 75 to 125, and 125 to 200.
QRect Bars::scrollBarPart(const QStyleOptionSlider& option, QStyle::SubControl part)
{
    const bool isHorizontal = option.orientation == Qt::Horizontal;
    const QRect& rect = option.rect;
    const int length = isHorizontal ? rect.width() : rect.height();
    // 64 bits, because the difference of two `int` limits and the product with the length below
    // can exceed an `int`.
    const qint64 range = qint64(option.maximum) - option.minimum;
    // A very short bar limits this too, since `qBound` needs a lower bound that isn't above the
    // upper one.
    const int shortest = qMin(length, Theme::step * 8);
    const int handle =
        range == 0 ? length
                   : qBound(shortest, int(qint64(option.pageStep) * length / (range + option.pageStep)), length);
    const int start = QStyle::sliderPositionFromValue(option.minimum, option.maximum, option.sliderPosition,
                                                      length - handle, option.upsideDown);
    int from = 0;
    int to = length;
    switch (part) {
    case QStyle::SC_ScrollBarGroove:
        break;
    case QStyle::SC_ScrollBarSlider:
        from = start;
        to = start + handle;
        break;
    case QStyle::SC_ScrollBarSubPage:
        to = start;
        break;
    case QStyle::SC_ScrollBarAddPage:
        from = start + handle;
        break;
    default:
        // Other parts, such as arrow buttons, take no space.
        return {};
    }
    const QRect partRect = isHorizontal ? QRect(rect.left() + from, rect.top(), to - from, rect.height())
                                        : QRect(rect.left(), rect.top() + from, rect.width(), to - from);
    // Mirrors horizontal bars in right-to-left layouts. A part of a vertical bar has the full
    // width, so it stays where it is.
    return QStyle::visualRect(option.direction, rect, partRect);
}

void Bars::drawSlider(QPainter& painter, const QStyleOptionSlider& option, const QRect& handle)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    const bool isHorizontal = option.orientation == Qt::Horizontal;
    // The knob covers the ends of the bar.
    const QRectF bar = groove(option.rect.adjusted(2, 2, -2, -2), option.orientation);
    Shapes::box(painter, bar, thickness / 2, Theme::Color::track);
    QRectF filledPart = bar;
    if (isHorizontal)
        option.upsideDown ? filledPart.setLeft(handle.center().x()) : filledPart.setRight(handle.center().x());
    else
        option.upsideDown ? filledPart.setBottom(handle.center().y()) : filledPart.setTop(handle.center().y());
    if (isEnabled)
        Shapes::box(painter, filledPart, thickness / 2, Theme::Color::accentFill);

    if (option.tickPosition != QSlider::NoTicks && option.tickInterval > 0)
        drawStops(painter, option, handle, bar);

    // Painted after the bar and the dots to cover what's beneath it.
    const QRectF knob = QRectF(handle).adjusted(1, 1, -1, -1);
    Shapes::box(painter, knob, knob.width() / 2, isEnabled ? Theme::Color::knob : Theme::Color::window,
                Theme::Color::controlBorder);
    if (Buttons::showsFocus(option.state))
        Shapes::focusRing(painter, handle, handle.width() / 2.0);
}

void Bars::drawProgress(QPainter& painter, const QStyleOptionProgressBar& option, const QWidget* widget)
{
    const QRectF bar = groove(option.rect, Qt::Horizontal);
    Shapes::box(painter, bar, thickness / 2, Theme::Color::track);
    const int range = option.maximum - option.minimum;
    QRectF filledPart = bar;
    if (range > 0) {
        // With a range of 0 to 100, a progress of 25 fills 50 of 200 pixels. Progress below the
        // minimum, as after a reset, gives a negative width, which is skipped at the end.
        filledPart.setWidth(bar.width() * (option.progress - option.minimum) / range);
    } else {
        constexpr int cycleTime = 1400;
        // The position follows the clock rather than a frame counter, so late or extra repaints
        // don't change the speed.
        const qreal phase = qreal(QDateTime::currentMSecsSinceEpoch() % cycleTime) / cycleTime;
        filledPart.setWidth(bar.width() / 3);
        // The segment enters from beyond the left end and leaves past the right one. For a bar of
        // 300 it's 100 wide and moves from -100 to 300, so halfway through it's at 100, in the
        // middle.
        filledPart.moveLeft(bar.left() - filledPart.width() + phase * (bar.width() + filledPart.width()));
        keepAnimating(const_cast<QWidget*>(widget));
    }
    // Reflects the filled part within the bar: in a bar from 0 to 200, a part from 0 to 50 moves
    // to 150.
    if (option.direction == Qt::RightToLeft)
        filledPart.moveLeft(bar.left() + bar.right() - filledPart.right());
    if (filledPart.width() > 0)
        Shapes::box(painter, filledPart & bar, thickness / 2, Theme::Color::accentFill);
}
