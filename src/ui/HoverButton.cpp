/*
 * Paints a flat button whose colors depend on whether it's enabled, hovered or pressed. The size
 * hints reserve room for the icon, gap and text, and `paintEvent` lays out the same parts in the
 * space it gets, shortening the text if necessary.
 */
#include "ui/HoverButton.h"

#include "ui/style/Shapes.h"
#include "ui/Symbol.h"

#include <QStyle>

namespace {
constexpr int padding = Theme::step * 3;
constexpr int gap = Theme::step * 2 + 2;
} // namespace

HoverButton::HoverButton(const QString& text, QWidget* parent) : QPushButton(text, parent)
{
    // Makes Qt repaint the button when the mouse enters or leaves, which `paintEvent` needs for
    // its hover colors.
    setAttribute(Qt::WA_Hover);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

QSize HoverButton::sizeHint() const
{
    const int iconWidth = icon().isNull() ? 0 : iconSize().width() + gap;
    return {fontMetrics().horizontalAdvance(text()) + iconWidth + 2 * padding, Theme::step * 10};
}

QSize HoverButton::minimumSizeHint() const
{
    // The button may become narrower than its text, which is then elided.
    return {qMin(sizeHint().width(), Theme::step * 20), sizeHint().height()};
}

void HoverButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const bool isHovered = isEnabled() && underMouse();
    const QColor color = !isEnabled() ? Theme::Color::disabledText : isHovered ? hoverTextColor : normalTextColor;
    // Limits the rounding on low buttons: at a height of 20, the radius is at most 5.
    const int radius = qMin(Theme::cardRadius, height() / 4);
    Shapes::box(painter, rect(), radius, isHovered ? hoverBackgroundColor : normalBackgroundColor);
    if (isDown())
        Shapes::box(painter, rect(), radius, Theme::Color::pressedVeil);
    // The ring only appears once the window's focus has been moved with the keyboard, not after a
    // mere click.
    if (hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange))
        Shapes::focusRing(painter, rect(), radius);

    // An icon without text gets no gap, which would push it off center.
    const int iconWidth = icon().isNull() ? 0 : iconSize().width() + (text().isEmpty() ? 0 : gap);
    const QRect space = rect().adjusted(padding, 0, -padding, 0);
    const QString shownText = fontMetrics().elidedText(text(), Qt::ElideRight, space.width() - iconWidth);
    const QSize size(iconWidth + fontMetrics().horizontalAdvance(shownText), height());
    const QRect content = QStyle::alignedRect(layoutDirection(), contentAlignment, size, space);
    // Parts are measured from left to right within `content`. This mirrors them for right-to-left
    // languages, so the icon moves to the right of the text.
    const auto placed = [&](const QRect& part) { return QStyle::visualRect(layoutDirection(), content, part); };
    if (!icon().isNull())
        drawIcon(painter, placed(QRect(content.topLeft(), QSize(iconSize().width(), height()))), icon(), iconSize(),
                 color);
    painter.setPen(color);
    painter.drawText(placed(content.adjusted(iconWidth, 0, 0, 0)), Qt::AlignCenter, shownText);
}
