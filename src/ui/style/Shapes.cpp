/*
 * Draws the rounded boxes, focus rings, chevrons, labels and check marks that controls are made
 * of, and derives a window mask from the same box. Boxes, chevrons and check marks are drawn under
 * a `SmoothPainting`, which gives the painter back as it was; focus rings and masks go through
 * `box`. `label` works without one, so its text color stays set as the painter's pen.
 */
#include "ui/style/Shapes.h"

#include "ui/Symbol.h"
#include "ui/Theme.h"

#include <cmath>
#include <QStyle>

namespace {

// Restoring the painter also undoes the pen, brush, translation and rotation that a shape sets
// after creating this object. It has to be a named variable, so that it lives until the shape is
// drawn.
class SmoothPainting
{
public:
    explicit SmoothPainting(QPainter& painter) : m_painter(painter)
    {
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
    }
    ~SmoothPainting() { m_painter.restore(); }
    Q_DISABLE_COPY(SmoothPainting)

private:
    QPainter& m_painter;
};

QPen roundPen(const QColor& color, qreal width)
{
    return {color, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin};
}

} // namespace

void Shapes::box(QPainter& painter, const QRectF& rect, qreal radius, const QColor& fill, const QColor& border,
                 qreal borderWidth)
{
    const SmoothPainting smooth(painter);
    if (fill.alpha() > 0) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(fill);
        painter.drawRoundedRect(rect, radius, radius);
    }
    if (border.alpha() > 0) {
        // A stroke is centered on its path, so the path moves in by half the width to keep the
        // border inside the rectangle. With a width of 2 and a radius of 6, it moves in by 1 and
        // gets a radius of 5.
        const qreal inset = borderWidth / 2;
        painter.setPen(QPen(border, borderWidth));
        painter.setBrush(Qt::NoBrush);
        painter.drawRoundedRect(rect.adjusted(inset, inset, -inset, -inset), radius - inset, radius - inset);
    }
}

void Shapes::focusRing(QPainter& painter, const QRectF& rect, qreal radius)
{
    box(painter, rect, radius, Qt::transparent, Theme::Color::focus, 2);
}

void Shapes::chevron(QPainter& painter, const QRectF& rect, Qt::ArrowType direction, const QColor& color)
{
    const SmoothPainting smooth(painter);
    painter.translate(rect.center());
    // The points below form an arrow that points down, and positive angles turn clockwise, so 90
    // makes it point left. Any direction not named here ends up pointing right.
    painter.rotate(direction == Qt::UpArrow     ? 180
                   : direction == Qt::LeftArrow ? 90
                   : direction == Qt::DownArrow ? 0
                                                : -90);
    painter.setPen(roundPen(color, 1.5));
    painter.drawPolyline(QPolygonF{{-3.5, -1.75}, {0, 1.75}, {3.5, -1.75}});
}

void Shapes::label(QPainter& painter, const QRect& rect, Qt::Alignment alignment, const QString& text,
                   const QIcon& icon, const QSize& iconSize, const QColor& color)
{
    const int iconWidth = icon.isNull() ? 0 : iconSize.width();
    const int gap = icon.isNull() || text.isEmpty() ? 0 : Theme::step * 2;
    const QFontMetrics metrics = painter.fontMetrics();
    const QString shown =
        metrics.elidedText(text, Qt::ElideRight, rect.width() - iconWidth - gap, Qt::TextShowMnemonic);
    // Measured without the mnemonic's ampersand, because `drawText` below hides it too.
    const int textWidth = metrics.size(Qt::TextHideMnemonic | Qt::TextSingleLine, shown).width();

    const Qt::LayoutDirection direction = painter.layoutDirection();
    const QRect content = QStyle::alignedRect(direction, alignment, {iconWidth + gap + textWidth, rect.height()}, rect);
    // The icon is placed on the left first. `visualRect` then mirrors icon and text within the
    // content if the layout runs from right to left.
    const QRect picture(content.topLeft(), QSize(iconWidth, content.height()));
    if (!icon.isNull())
        drawIcon(painter, QStyle::visualRect(direction, content, picture), icon, iconSize, color);
    painter.setPen(color);
    painter.drawText(QStyle::visualRect(direction, content, content.adjusted(iconWidth + gap, 0, 0, 0)),
                     Qt::AlignCenter | Qt::TextSingleLine | Qt::TextHideMnemonic, shown);
}

void Shapes::checkMark(QPainter& painter, const QRectF& rect, const QColor& color)
{
    const SmoothPainting smooth(painter);
    painter.translate(rect.center());
    painter.setPen(roundPen(color, 2));
    painter.drawPolyline(QPolygonF{{-3.75, 0.25}, {-1.25, 2.75}, {3.75, -2.75}});
}

QRegion Shapes::boxRegion(const QSize& size, qreal radius)
{
    QImage image(size, QImage::Format_Alpha8);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    box(painter, image.rect(), radius, Qt::black);
    painter.end();
    // Only the corners differ from a rectangle. Without a compositor, partly covered pixels at the edge look dark, so
    // leave out the fainter ones.
    QRegion region(image.rect());
    const int corner = int(std::ceil(radius));
    for (int y = 0; y < size.height(); ++y) {
        // Skips the rows between the corners. With a height of 100 and a radius of 10, row 9 is
        // followed by row 90.
        if (y == corner && size.height() > 2 * corner)
            y = size.height() - corner;
        const uchar* line = image.constScanLine(y);
        int outside = 0;
        while (outside < corner && line[outside] < 190)
            ++outside;
        // The box is symmetrical, so the count from the left edge also applies to the right one.
        region -= QRect(0, y, outside, 1);
        region -= QRect(size.width() - outside, y, outside, 1);
    }
    return region;
}
