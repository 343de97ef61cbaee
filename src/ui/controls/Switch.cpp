/*
 * Paints a checkbox as a track with a sliding knob. Toggling it calls `slide`, which runs an
 * animation between 0 (off) and 1 (on), and each step repaints the switch. The position of the
 * knob and the strength of the fill come from the animation, not from `isChecked`, so they always
 * move together.
 */
#include "ui/controls/Switch.h"

#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

namespace {
constexpr QSize trackSize(38, 22);
} // namespace

Switch::Switch()
{
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    m_knobAnimation.setStartValue(0.0);
    m_knobAnimation.setEndValue(1.0);
    m_knobAnimation.setDuration(120);
    m_knobAnimation.setEasingCurve(QEasingCurve::OutCubic);
    connect(&m_knobAnimation, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
    connect(this, &QCheckBox::toggled, this, &Switch::slide);
}

QSize Switch::sizeHint() const
{
    return trackSize;
}

void Switch::slide(bool isOn)
{
    // If the knob is still sliding, it turns around where it is, because starting a running
    // animation does nothing.
    m_knobAnimation.setDirection(isOn ? QVariantAnimation::Forward : QVariantAnimation::Backward);
    m_knobAnimation.start();
    // A hidden switch jumps to its final state, so that it doesn't slide when its window opens.
    // This has to follow `start`, which would reset the time. Backward, the end is at 0.
    if (!isVisible())
        m_knobAnimation.setCurrentTime(isOn ? m_knobAnimation.duration() : 0);
}

void Switch::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    QRectF track(QPointF(), trackSize);
    track.moveCenter(QRectF(rect()).center());
    const qreal radius = track.height() / 2;
    const qreal knobPosition = m_knobAnimation.currentValue().toReal();

    const QColor fillColor = isEnabled() ? Theme::Color::accentFill : Theme::Color::accentFill.withOpacity(0.4);
    Shapes::box(painter, track, radius, Theme::Color::switchOff);
    // The accent color fades in over the gray track: halfway through, it's half opaque.
    painter.setOpacity(knobPosition);
    Shapes::box(painter, track, radius, fillColor);
    painter.setOpacity(1);
    if (isEnabled() && underMouse())
        Shapes::box(painter, track, radius, Theme::Color::hoverTint);

    // The knob can move 38 - 22 = 16 pixels. At position 0.25, it's shifted by 4 pixels, or by 12
    // in right-to-left languages, where "on" is at the left.
    const qreal travel = track.width() - track.height();
    const qreal shift = (isRightToLeft() ? 1 - knobPosition : knobPosition) * travel;
    const QRectF knob = QRectF(track.topLeft(), QSizeF(track.height(), track.height())).translated(shift, 0);
    // A margin of 2 pixels leaves a knob 18 pixels wide, and the radius of 11 - 2 = 9 makes it a
    // circle.
    Shapes::box(painter, knob.adjusted(2, 2, -2, -2), radius - 2,
                Theme::Color::knob.withOpacity(isEnabled() ? 1 : 0.6));
    if (Buttons::showsFocus(*this))
        Buttons::drawFocus(painter, track, radius, isChecked());
}
