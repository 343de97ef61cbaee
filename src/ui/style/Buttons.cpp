/*
 * Paints push buttons, tool buttons, checkboxes, and radio buttons in layers: the face, a
 * selection if it's on, a tint for the pointer, and the focus. A button's kind, found by `kindOf`,
 * decides both the face and the text color, so the two have to agree on which kinds are filled;
 * `hasFilledFace` is where they look that up. Checkboxes and radio buttons share `drawIndicator`
 * and add their own mark on top. Other controls can reuse the face and the focus functions.
 */
#include "ui/style/Buttons.h"

#include "ui/style/Shapes.h"
#include "ui/Theme.h"

namespace {

constexpr int arrowWidth = Theme::step * 5;

// The app's own buttons know their kind. For others it's derived from Qt's flags, where flat wins
// over default, so a flat default button is still quiet.
Button::Kind kindOf(const QStyleOptionButton& option, const QWidget* widget)
{
    if (const auto* button = qobject_cast<const Button*>(widget))
        return button->kind();
    if (option.features & QStyleOptionButton::Flat)
        return Button::Kind::quiet;
    return option.features & QStyleOptionButton::DefaultButton ? Button::Kind::primary : Button::Kind::secondary;
}

bool hasFilledFace(Button::Kind kind)
{
    return kind == Button::Kind::primary || kind == Button::Kind::destructive;
}

QColor textColor(const QStyleOptionButton& option, const QWidget* widget)
{
    // Comes before the kind because a disabled button loses its fill, and `onFill` is meant for
    // text on that fill.
    if (!(option.state & QStyle::State_Enabled))
        return Theme::Color::disabledText;
    const Button::Kind kind = kindOf(option, widget);
    return hasFilledFace(kind)           ? Theme::Color::onFill
           : kind == Button::Kind::quiet ? Theme::Color::accentText
           : kind == Button::Kind::tool  ? Theme::Color::secondaryText
                                         : Theme::Color::text;
}

QRect middleOf(const QStyleOptionButton& option)
{
    return QStyle::alignedRect(option.direction, Qt::AlignCenter, option.iconSize, option.rect);
}

/// How a control reacts to the pointer: a transparent color on top of its background.
DynamicColor stateTint(QStyle::State state)
{
    // A disabled control doesn't react, even if the pointer is over it.
    if (!(state & QStyle::State_Enabled))
        return Theme::Color::none;
    // Checked before hovering, since a pressed control usually has the pointer over it as well.
    if (state & QStyle::State_Sunken)
        return Theme::Color::pressedTint;
    return state & QStyle::State_MouseOver ? Theme::Color::hoverTint : Theme::Color::none;
}

// Matches `drawIndicator`: an enabled control with a mark has a filled box, while a disabled one
// has just an outline, on which the mark needs the gray of disabled text.
QColor markColor(QStyle::State state)
{
    return state & QStyle::State_Enabled ? Theme::Color::onFill : Theme::Color::disabledText;
}

/// Draws the box of a checkbox or the circle of a radio button.
void drawIndicator(QPainter& painter, const QStyleOption& option, qreal radius)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    // Tests for "not off" rather than "on", so that a partially checked box is filled too.
    const bool isFilled = isEnabled && !(option.state & QStyle::State_Off);
    if (isFilled)
        Shapes::box(painter, option.rect, radius, Theme::Color::accentFill);
    else
        Shapes::box(painter, option.rect, radius, isEnabled ? Theme::Color::content : Theme::Color::none,
                    isEnabled ? Theme::Color::secondaryText : Theme::Color::controlBorder);
    // A separate layer over the fill, so the same tint works for filled and empty boxes.
    Shapes::box(painter, option.rect, radius, stateTint(option.state));
    if (Buttons::showsFocus(option.state))
        Buttons::drawFocus(painter, option.rect, radius, isFilled);
}

} // namespace

// Quiet and tool buttons get no background of their own, which leaves them with the selection, the
// tint, and the focus. A disabled primary or destructive button fails the first condition and ends
// up in the second branch, where it's drawn as an outline like a disabled secondary button.
void Buttons::drawFace(QPainter& painter, const QStyleOption& option, Button::Kind kind)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    const int radius = Theme::controlRadius;
    if (hasFilledFace(kind) && isEnabled) {
        Shapes::box(painter, option.rect, radius,
                    kind == Button::Kind::primary ? Theme::Color::accentFill : Theme::Color::dangerFill);
    } else if (kind != Button::Kind::quiet && kind != Button::Kind::tool) {
        Shapes::box(painter, option.rect, radius, isEnabled ? Theme::Color::control : Theme::Color::none,
                    isEnabled ? Theme::Color::controlBorder : Theme::Color::hairline);
    }
    // Covers the face of a button that's switched on. It comes before the tint so that hovering
    // and pressing remain visible on it.
    if (option.state & QStyle::State_On)
        Shapes::box(painter, option.rect, radius, Theme::Color::selection);
    Shapes::box(painter, option.rect, radius, stateTint(option.state));

    if (showsFocus(option.state))
        drawFocus(painter, option.rect, radius, hasFilledFace(kind));
}

bool Buttons::showsFocus(QStyle::State state)
{
    // Focus alone isn't enough: Qt sets the second flag when the focus was moved with the
    // keyboard, so a click doesn't bring up the ring.
    return state & QStyle::State_HasFocus && state & QStyle::State_KeyboardFocusChange;
}

bool Buttons::showsFocus(const QWidget& control)
{
    // Qt keeps this attribute on the window, not on the control that has the focus.
    return control.hasFocus() && control.window()->testAttribute(Qt::WA_KeyboardFocusChange);
}

void Buttons::drawFocus(QPainter& painter, const QRectF& rect, qreal radius, bool isFilled)
{
    // The radius shrinks by as much as the rectangle, which keeps the ring parallel to the edge:
    // on a control that's 100 wide with a radius of 8, the ring is 97 wide with a radius of 6.5.
    if (isFilled)
        Shapes::box(painter, rect.adjusted(1.5, 1.5, -1.5, -1.5), radius - 1.5, Qt::transparent, Theme::Color::onFill,
                    1.5);
    else
        Shapes::focusRing(painter, rect, radius);
}

void Buttons::drawBevel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget)
{
    drawFace(painter, option, kindOf(option, widget));
}

void Buttons::drawLabel(QPainter& painter, const QStyleOptionButton& option, const QWidget* widget)
{
    const QColor color = textColor(option, widget);
    // Leaves early so that the text color isn't applied to the icon. The icon's disabled look
    // comes from its own mode instead.
    if (option.text.isEmpty() && kindOf(option, widget) == Button::Kind::tool) // symbols have their own color
        return option.icon.paint(&painter, middleOf(option), Qt::AlignCenter,
                                 option.state & QStyle::State_Enabled ? QIcon::Normal : QIcon::Disabled);
    QRect space = option.rect.adjusted(Theme::step, 0, -Theme::step, 0);
    // The arrow takes a column at the end of the button, and the label is centered in what's left.
    // Both are laid out from left to right first and then mirrored within the whole button, so
    // they swap sides together in right-to-left layouts.
    if (option.features & QStyleOptionButton::HasMenu) {
        const QRect arrow(space.right() - arrowWidth, space.top(), arrowWidth, space.height());
        Shapes::chevron(painter, QStyle::visualRect(option.direction, option.rect, arrow), Qt::DownArrow, color);
        space = QStyle::visualRect(option.direction, option.rect, space.adjusted(0, 0, -arrowWidth, 0));
    }
    Shapes::label(painter, space, Qt::AlignCenter, option.text, option.icon, option.iconSize, color);
}

void Buttons::drawToolLabel(QPainter& painter, const QStyleOptionToolButton& option)
{
    // The tool button's background isn't drawn here, just its text and icon.
    Shapes::label(painter, option.rect, Qt::AlignCenter, option.text, option.icon, option.iconSize,
                  option.state & QStyle::State_Enabled ? Theme::Color::secondaryText : Theme::Color::disabledText);
}

void Buttons::drawCheckBox(QPainter& painter, const QStyleOption& option)
{
    drawIndicator(painter, option, 5);
    // A check mark for on, a dash of 8 by 2 pixels for partially checked, and no mark for off.
    if (option.state & QStyle::State_On)
        Shapes::checkMark(painter, option.rect, markColor(option.state));
    else if (option.state & QStyle::State_NoChange)
        Shapes::box(painter, QRectF(option.rect.center() - QPointF(3.5, 0.5), QSizeF(8, 2)), 1,
                    markColor(option.state));
}

void Buttons::drawRadioButton(QPainter& painter, const QStyleOption& option)
{
    const qreal radius = option.rect.width() / 2.0;
    drawIndicator(painter, option, radius);
    // Leaves a dot with a diameter of 7 at any size: a circle of 18 has a radius of 9 and an inset
    // of 5.5, and 18 - 2 * 5.5 = 7.
    const qreal inset = radius - 3.5;
    if (option.state & QStyle::State_On)
        Shapes::box(painter, QRectF(option.rect).adjusted(inset, inset, -inset, -inset), 3.5, markColor(option.state));
}
