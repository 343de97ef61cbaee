#include "ui/DynamicBackgroundView.h"

#include "ui/style/Shapes.h"

DynamicBackgroundView::DynamicBackgroundView(DynamicColor color, int cornerRadius, QWidget* parent)
    : QWidget(parent), m_color(color), m_radius(cornerRadius)
{
    // Set this attribute now. If the view only becomes a window later, it's too late.
    setAttribute(Qt::WA_TranslucentBackground, !parent);
}

void DynamicBackgroundView::setDynamicBackgroundColor(DynamicColor color)
{
    m_color = color;
    update();
}

void DynamicBackgroundView::setHasBorder(bool hasBorder)
{
    m_hasBorder = hasBorder;
    update();
}

void DynamicBackgroundView::paintEvent(QPaintEvent*)
{
    // A window has no shadow, and may be above something of the same color, so it needs a visible edge.
    const DynamicColor border = isWindow() ? Theme::Color::controlBorder : Theme::Color::hairline;
    QPainter painter(this);
    Shapes::box(painter, rect(), m_radius, m_color, m_hasBorder ? border : Theme::Color::none);
}

void DynamicBackgroundView::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    if (isWindow())
        setMask(Shapes::boxRegion(size(), m_radius));
}
