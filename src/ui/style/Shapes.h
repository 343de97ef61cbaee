#pragma once

#include <QIcon>
#include <QPainter>

// What the controls are drawn from. All shapes stay inside the rectangle they are given and are sharp at every scale.
namespace Shapes {

void box(QPainter& painter, const QRectF& rect, qreal radius, const QColor& fill,
         const QColor& border = Qt::transparent, qreal borderWidth = 1);

/// Shows where the keyboard is, along the inside of a control's edge.
void focusRing(QPainter& painter, const QRectF& rect, qreal radius);

/// A small arrow head in the middle of the rectangle.
void chevron(QPainter& painter, const QRectF& rect, Qt::ArrowType direction, const QColor& color);

/// An icon and a text side by side, together at one place of the rectangle; a text that is too long is elided.
void label(QPainter& painter, const QRect& rect, Qt::Alignment alignment, const QString& text, const QIcon& icon,
           const QSize& iconSize, const QColor& color);

void checkMark(QPainter& painter, const QRectF& rect, const QColor& color);

/// The mask of a window that shows such a box.
QRegion boxRegion(const QSize& size, qreal radius);

} // namespace Shapes
