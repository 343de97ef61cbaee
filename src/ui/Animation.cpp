/*
 * Draws a widget larger or paler while an animation runs. The effect installs itself on the widget
 * and watches its show and hide events to start and stop `m_progress`. Each new value requests a
 * repaint, and `draw` turns it into a scale and an opacity. When the animation isn't running, the
 * widget is drawn as usual.
 */
#include "ui/Animation.h"

#include "base/EnumTable.h"
#include "platform/Desktop.h"

#include <cmath>
#include <QEvent>
#include <QPainter>
#include <QWidget>

namespace {
struct Movement
{
    double scale;   ///< when the widget is largest
    double opacity; ///< when it's palest
    int duration;   ///< in milliseconds
    QEasingCurve::Type curve;
};

constexpr auto movements = enumTable<Animation::Kind, Movement>({
    {Animation::Kind::pulse, {1.15, 1, 1600, QEasingCurve::SineCurve}}, // this curve returns to its beginning
    {Animation::Kind::fade, {1, 0.6, 2000, QEasingCurve::SineCurve}},
    {Animation::Kind::bounce, {1.3, 1, 300, QEasingCurve::OutQuad}},
});
} // namespace

Animation::Animation(Kind kind, QWidget* widget) : m_kind(kind), m_widget(widget)
{
    const Movement& movement = movements[size_t(kind)];
    const bool isRepeated = kind != Kind::bounce;
    // Progress 0 is the normal look and 1 the full effect. A bounce runs backwards, from a scale
    // of 1.3 down to 1, so it ends without a jump.
    m_progress.setStartValue(isRepeated ? 0.0 : 1.0);
    m_progress.setEndValue(isRepeated ? 1.0 : 0.0);
    m_progress.setDuration(movement.duration);
    m_progress.setEasingCurve(movement.curve);
    m_progress.setLoopCount(isRepeated ? -1 : 1);
    connect(&m_progress, &QVariantAnimation::valueChanged, this, &QGraphicsEffect::update);
    widget->setGraphicsEffect(this);
    widget->installEventFilter(this);
}

void Animation::restart()
{
    // Starting an animation that is already running does nothing, so it has to be stopped first.
    m_progress.stop();
    if (Desktop::shared().showsAnimations())
        m_progress.start();
}

bool Animation::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::Show)
        restart();
    else if (event->type() == QEvent::Hide)
        m_progress.stop();
    // The event is only observed, so the widget still has to receive it.
    return false;
}

QRectF Animation::boundingRectFor(const QRectF& widget) const
{
    // Uses the largest scale, whatever the progress, so that no frame is cut off. A pulse of 1.15
    // on a width of 100 adds 7.5 on each side.
    const QSizeF margin = widget.size() * (movements[size_t(m_kind)].scale - 1) / 2;
    return widget.marginsAdded({margin.width(), margin.height(), margin.width(), margin.height()});
}

void Animation::draw(QPainter* painter)
{
    if (m_progress.state() != QVariantAnimation::Running)
        return drawSource(painter);
    const Movement& movement = movements[size_t(m_kind)];
    const double progress = m_progress.currentValue().toDouble();
    const double scale = std::lerp(1, movement.scale, progress);
    const QPointF middle = sourceBoundingRect().center();
    // Enlarged widgets only look sharp if there are more pixels.
    const double density = painter->device()->devicePixelRatio() * std::ceil(movement.scale);
    // For a pulse, 1.15 is rounded up to 2, so a widget 100 wide gets 200 pixels on a normal
    // screen. A fade stays at 1.
    QPixmap picture(m_widget->size() * density);
    picture.setDevicePixelRatio(density);
    picture.fill(Qt::transparent);
    m_widget->render(&picture, {}, {}, QWidget::DrawChildren);
    painter->save();
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    painter->setOpacity(std::lerp(1, movement.opacity, progress));
    // Scaling is relative to the origin, so move that to the middle. The widget then grows equally
    // on all sides.
    painter->translate(middle);
    painter->scale(scale, scale);
    painter->drawPixmap(-middle, picture);
    painter->restore();
}
