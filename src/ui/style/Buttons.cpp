#include "ui/style/Buttons.h"

#include "ui/style/Shapes.h"
#include "ui/Symbol.h"
#include "ui/Theme.h"

#include <QApplication>

namespace {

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
    if (!(option.state & QStyle::State_Enabled))
        return Theme::Color::disabledText;
    const Button::Kind kind = kindOf(option, widget);
    return hasFilledFace(kind)           ? Theme::Color::onFill
           : kind == Button::Kind::quiet ? Theme::Color::accentText
                                         : Theme::Color::text;
}

/// How a control answers the pointer: a veil over whatever face it has.
QColor veil(QStyle::State state)
{
    if (!(state & QStyle::State_Enabled))
        return Qt::transparent;
    if (state & QStyle::State_Sunken)
        return Theme::Color::pressedVeil;
    return state & QStyle::State_MouseOver ? QColor(Theme::Color::hoverVeil) : Qt::transparent;
}

} // namespace

void Buttons::drawFace(QPainter& painter, const QStyleOption& option, Button::Kind kind)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    const int radius = Theme::controlRadius;
    if (hasFilledFace(kind) && isEnabled) {
        Shapes::box(painter, option.rect, radius,
                    kind == Button::Kind::primary ? Theme::Color::accentFill : Theme::Color::dangerFill);
    } else if (kind != Button::Kind::quiet) {
        Shapes::box(painter, option.rect, radius, isEnabled ? QColor(Theme::Color::control) : Qt::transparent,
                    isEnabled ? Theme::Color::controlBorder : Theme::Color::hairline);
    }
    if (option.state & QStyle::State_On)
        Shapes::box(painter, option.rect, radius, Theme::Color::selection);
    Shapes::box(painter, option.rect, radius, veil(option.state));

    if (showsFocus(option.state))
        drawFocus(painter, option.rect, radius, hasFilledFace(kind));
}

bool Buttons::showsFocus(QStyle::State state)
{
    return state & QStyle::State_HasFocus && state & QStyle::State_KeyboardFocusChange;
}

void Buttons::drawFocus(QPainter& painter, const QRectF& rect, qreal radius, bool isFilled)
{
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
    const int gap = option.icon.isNull() || option.text.isEmpty() ? 0 : Theme::step * 2;
    const int iconWidth = option.icon.isNull() ? 0 : option.iconSize.width();
    const int menuWidth = option.features & QStyleOptionButton::HasMenu ? Theme::step * 5 : 0;
    const QRect space = QStyle::visualRect(option.direction, option.rect,
                                           option.rect.adjusted(Theme::step, 0, -Theme::step - menuWidth, 0));
    const int textSpace = space.width() - iconWidth - gap;
    const QString text = option.fontMetrics.elidedText(option.text, Qt::ElideRight, textSpace, Qt::TextShowMnemonic);
    const int textWidth = qMin(textSpace, option.fontMetrics.size(Qt::TextShowMnemonic, text).width());

    QRect content(0, space.top(), iconWidth + gap + textWidth, space.height());
    content.moveLeft(space.left() + (space.width() - content.width()) / 2);
    const auto placed = [&](const QRect& part) { return QStyle::visualRect(option.direction, content, part); };
    const QColor color = textColor(option, widget);
    if (iconWidth > 0)
        drawIcon(painter, placed(QRect(content.topLeft(), QSize(iconWidth, content.height()))), option.icon,
                 option.iconSize, color);
    painter.setPen(color);
    const int mnemonics = QApplication::style()->styleHint(QStyle::SH_UnderlineShortcut, &option, widget)
                              ? Qt::TextShowMnemonic
                              : Qt::TextHideMnemonic;
    painter.drawText(placed(content.adjusted(iconWidth + gap, 0, 0, 0)),
                     Qt::AlignVCenter | Qt::AlignLeft | Qt::TextSingleLine | mnemonics, text);
    if (menuWidth > 0) {
        const QRect arrow(option.rect.right() - menuWidth - Theme::step, option.rect.top(), menuWidth,
                          option.rect.height());
        Shapes::chevron(painter, QStyle::visualRect(option.direction, option.rect, arrow), Qt::DownArrow, color);
    }
}

void Buttons::drawCheckBox(QPainter& painter, const QStyleOption& option)
{
    const bool enabled = option.state & QStyle::State_Enabled;
    const bool checked = option.state & (QStyle::State_On | QStyle::State_NoChange);
    const QColor mark = enabled ? Theme::Color::onFill : Theme::Color::disabledText;
    if (checked && enabled)
        Shapes::box(painter, option.rect, 5, Theme::Color::accentFill);
    else
        Shapes::box(painter, option.rect, 5, enabled ? QColor(Theme::Color::content) : Qt::transparent,
                    Theme::Color::controlBorder);
    Shapes::box(painter, option.rect, 5, veil(option.state));
    if (option.state & QStyle::State_On)
        Shapes::checkMark(painter, option.rect, mark);
    else if (option.state & QStyle::State_NoChange)
        Shapes::box(painter, QRectF(option.rect.center() - QPointF(3.5, 0.5), QSizeF(8, 2)), 1, mark);
    if (showsFocus(option.state))
        drawFocus(painter, option.rect, 5, checked);
}

void Buttons::drawRadioButton(QPainter& painter, const QStyleOption& option)
{
    const bool enabled = option.state & QStyle::State_Enabled;
    const QRectF rect = option.rect;
    const qreal radius = rect.width() / 2;
    if (option.state & QStyle::State_On && enabled)
        Shapes::box(painter, rect, radius, Theme::Color::accentFill);
    else
        Shapes::box(painter, rect, radius, enabled ? QColor(Theme::Color::content) : Qt::transparent,
                    Theme::Color::controlBorder);
    Shapes::box(painter, rect, radius, veil(option.state));
    if (option.state & QStyle::State_On) {
        const qreal inset = radius - 3.5;
        Shapes::box(painter, rect.adjusted(inset, inset, -inset, -inset), 3.5,
                    enabled ? Theme::Color::onFill : Theme::Color::disabledText);
    }
    if (showsFocus(option.state))
        drawFocus(painter, rect, radius, option.state & QStyle::State_On);
}
