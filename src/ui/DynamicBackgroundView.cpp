#include "ui/DynamicBackgroundView.h"

#include "ui/style/Shapes.h"

DynamicBackgroundView::DynamicBackgroundView(DynamicColor color, int cornerRadius, QWidget* parent)
    : QWidget(parent), m_color(color), m_radius(cornerRadius)
{
    // It may become a window, and then it is too late.
    setAttribute(Qt::WA_TranslucentBackground, !parent);
}

void DynamicBackgroundView::setDynamicBackgroundColor(DynamicColor color)
{
    m_color = color;
    update();
}

void DynamicBackgroundView::setDynamicCornerRadius(int radius)
{
    m_radius = radius;
    update();
}

void DynamicBackgroundView::setHasBorder(bool hasBorder)
{
    m_hasBorder = hasBorder;
    update();
}

void DynamicBackgroundView::paintEvent(QPaintEvent*)
{
    // Without a shadow, and often over something of its own colour, a window needs an edge that can be seen.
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
