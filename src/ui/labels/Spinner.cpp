#include "ui/labels/Spinner.h"

#include "ui/Theme.h"

#include <QPainter>

namespace {
constexpr int stepsPerRotation = 40;
} // namespace

Spinner::Spinner(int size)
{
    setFixedSize(size, size);
    setAccessibleName(qtTrId("common.busy"));
}

void Spinner::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const qreal thickness = qMax(2.0, width() / 10.0);
    const QRectF circle = QRectF(rect()).adjusted(thickness / 2, thickness / 2, -thickness / 2, -thickness / 2);
    painter.setPen(QPen(QColor(Theme::Color::track), thickness));
    painter.drawEllipse(circle);
    // Angles are in sixteenths of a degree, and counterclockwise.
    painter.setPen(QPen(QColor(Theme::Color::accent), thickness, Qt::SolidLine, Qt::RoundCap));
    painter.drawArc(circle, -m_step * 360 * 16 / stepsPerRotation, -100 * 16);
}

void Spinner::timerEvent(QTimerEvent*)
{
    m_step = (m_step + 1) % stepsPerRotation;
    update();
}

void Spinner::showEvent(QShowEvent*)
{
    m_timer.start(22, this);
}

void Spinner::hideEvent(QHideEvent*)
{
    m_timer.stop();
}
