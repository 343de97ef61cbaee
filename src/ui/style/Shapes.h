#pragma once

#include <QIcon>
#include <QPainter>

// Basic shapes for drawing controls. They all stay inside the given rectangle, and are sharp at every scale.
namespace Shapes {

void box(QPainter& painter, const QRectF& rect, qreal radius, const QColor& fill,
         const QColor& border = Qt::transparent, qreal borderWidth = 1);

/// Shows that a control has the keyboard focus, along the inside of its edge.
void focusRing(QPainter& painter, const QRectF& rect, qreal radius);

/// A small arrowhead in the center of the rectangle.
void chevron(QPainter& painter, const QRectF& rect, Qt::ArrowType direction, const QColor& color);

/// An icon and text next to each other, aligned as one. If the text is too long, it ends in an ellipsis.
void label(QPainter& painter, const QRect& rect, Qt::Alignment alignment, const QString& text, const QIcon& icon,
           const QSize& iconSize, const QColor& color);

void checkMark(QPainter& painter, const QRectF& rect, const QColor& color);

/// The mask for a window that is shaped like a box with rounded corners.
QRegion boxRegion(const QSize& size, qreal radius);

} // namespace Shapes
