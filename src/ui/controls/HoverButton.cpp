/*
 * Paints a large button from its public colors, choosing them anew at each repaint from the
 * enabled, hovered, and pressed states.
 */
#include "ui/controls/HoverButton.h"

#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"

namespace {
constexpr int padding = Theme::step * 3;
constexpr int gap = Theme::step * 2;
} // namespace

HoverButton::HoverButton(const QString& text, QWidget* parent) : Button(text, Kind::secondary, parent)
{
    // Makes Qt repaint the button when the pointer enters or leaves, which `paintEvent` relies on
    // for the colors.
    setAttribute(Qt::WA_Hover);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

QSize HoverButton::sizeHint() const
{
    // A text 50 pixels wide with an icon of 16 gives 50 + 1 + (16 + 8) + 2 * 12 = 99 pixels;
    // without the icon, it's 75.
    const int iconWidth = icon().isNull() ? 0 : iconSize().width() + gap;
    // Widths are rounded, so add a pixel. Otherwise, the text could be cut off.
    return {fontMetrics().horizontalAdvance(text()) + 1 + iconWidth + 2 * padding, Theme::step * 10};
}

QSize HoverButton::minimumSizeHint() const
{
    return {qMin(sizeHint().width(), Theme::step * 20), sizeHint().height()};
}

void HoverButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const bool isHovered = isEnabled() && underMouse();
    const QColor color = !isEnabled() ? Theme::Color::disabledText : isHovered ? hoverTextColor : normalTextColor;
    // At the usual height of 40, the radius is 10. The limit of 12 applies from a height of 48.
    const int radius = qMin(Theme::cardRadius, height() / 4);
    Shapes::box(painter, rect(), radius, isHovered ? hoverBackgroundColor : normalBackgroundColor);
    // The veil lies over the background but under the label, so the text keeps its full color.
    if (isDown())
        Shapes::box(painter, rect(), radius, Theme::Color::pressedTint);
    if (Buttons::showsFocus(*this))
        Shapes::focusRing(painter, rect(), radius);

    Shapes::label(painter, rect().adjusted(padding, 0, -padding, 0), contentAlignment, text(), icon(), iconSize(),
                  color);
}
