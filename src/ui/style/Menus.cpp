/*
 * Paints the items of menus and measures them. An item is a row of columns: an optional check
 * mark, an optional icon, the text with its shortcut, and an arrow for a submenu. `drawItem` cuts
 * these off one after the other, and `itemSize` adds up the same widths, so a column that changes
 * in one has to change in the other. `hasMark` and `hasIconColumn` decide for both of them which
 * columns exist.
 */
#include "ui/style/Menus.h"

#include "ui/style/Shapes.h"
#include "ui/Symbol.h"
#include "ui/Theme.h"

namespace {

constexpr int itemHeight = 30;
// An odd number, so the line of 1 pixel has one step of space above and below it.
constexpr int separatorHeight = Theme::step * 2 + 1;
constexpr int padding = Theme::step * 2 + 2;
// What's left between the padding and `textStart`, so that the text after a check mark starts
// exactly there.
constexpr int markWidth = Menus::textStart - padding;
constexpr int iconSize = 16;

// One checkable item is enough for the whole menu to reserve the column, which keeps the texts
// aligned.
bool hasMark(const QStyleOptionMenuItem& option)
{
    return option.menuHasCheckableItems || option.checkType != QStyleOptionMenuItem::NotCheckable;
}

/// Without check marks, a menu's items line up whether they have an icon or not.
bool hasIconColumn(const QStyleOptionMenuItem& option)
{
    return !option.icon.isNull() || (option.maxIconWidth > 0 && !hasMark(option));
}

} // namespace

void Menus::drawItem(QPainter& painter, const QStyleOptionMenuItem& option)
{
    if (option.menuItemType == QStyleOptionMenuItem::Separator) {
        const QRect rect = option.rect;
        painter.fillRect(rect.left() + padding, rect.center().y(), rect.width() - 2 * padding, 1,
                         QColor(Theme::Color::hairline));
        return;
    }
    const bool enabled = option.state & QStyle::State_Enabled;
    if (option.state & QStyle::State_Selected && enabled)
        Shapes::box(painter, option.rect, panelRadius - 4, Theme::Color::selection);

    const QColor color = enabled ? Theme::Color::text : Theme::Color::disabledText;
    QRect rest = option.rect.adjusted(padding, 0, -padding, 0);
    // The columns are calculated from left to right, and this mirrors them within the item for
    // right-to-left layouts. `rest` itself stays unmirrored and has to go through here before it's
    // used for painting.
    const auto placed = [&](const QRect& part) { return QStyle::visualRect(option.direction, option.rect, part); };
    // Returns the next column and removes it from `rest`, so the order of the calls is the order
    // on the screen.
    const auto takeColumn = [&](int width) {
        const QRect part(rest.left(), rest.top(), width, rest.height());
        rest.setLeft(rest.left() + width);
        return placed(part);
    };
    if (hasMark(option)) {
        // The column is taken even if the item isn't checked, or its text would move when it's
        // switched on.
        const QRect mark = QStyle::alignedRect(option.direction, Qt::AlignLeft | Qt::AlignVCenter, {iconSize, iconSize},
                                               takeColumn(markWidth));
        if (option.checked)
            Shapes::checkMark(painter, mark, enabled ? QColor(Theme::Color::accentText) : color);
    }
    if (hasIconColumn(option)) {
        const QRect iconColumn = takeColumn(iconSize + Theme::step * 2 + 2);
        drawIcon(
            painter,
            QStyle::alignedRect(option.direction, Qt::AlignLeft | Qt::AlignVCenter, {iconSize, iconSize}, iconColumn),
            option.icon, {iconSize, iconSize}, enabled ? QColor(Theme::Color::iconDefault) : color);
    }

    // Qt separates the shortcut with a tab: "Open\tCtrl+O" has it at index 4, which gives "Open"
    // at the start of the row and "Ctrl+O" at the end.
    const qsizetype tab = option.text.indexOf(u'\t');
    painter.setFont(option.font);
    painter.setPen(color);
    painter.drawText(placed(rest),
                     QStyle::visualAlignment(option.direction, Qt::AlignLeft) | Qt::AlignVCenter | Qt::TextSingleLine |
                         Qt::TextHideMnemonic,
                     tab < 0 ? option.text : option.text.left(tab));
    if (tab >= 0) {
        painter.setPen(enabled ? QColor(Theme::Color::secondaryText) : color);
        painter.drawText(placed(rest), QStyle::visualAlignment(option.direction, Qt::AlignRight) | Qt::AlignVCenter,
                         option.text.mid(tab + 1));
    }
    if (option.menuItemType == QStyleOptionMenuItem::SubMenu) {
        // The arrow moves to the other side through `placed`, but its direction has to be turned
        // separately.
        const bool isRightToLeft = option.direction == Qt::RightToLeft;
        Shapes::chevron(painter, placed(QRect(rest.right() - 8, rest.top(), 8, rest.height())),
                        isRightToLeft ? Qt::LeftArrow : Qt::RightArrow, color);
    }
}

QSize Menus::itemSize(const QStyleOptionMenuItem& option, const QSize& text)
{
    if (option.menuItemType == QStyleOptionMenuItem::Separator)
        return {text.width(), separatorHeight};
    int width = text.width() + 2 * padding + (hasMark(option) ? markWidth : 0);
    if (hasIconColumn(option))
        width += iconSize + Theme::step * 2 + 2;
    // Keeps the shortcut at a distance from the text, as both are drawn into the same rectangle.
    if (option.text.contains(u'\t'))
        width += Theme::step * 6;
    if (option.menuItemType == QStyleOptionMenuItem::SubMenu)
        width += Theme::step * 6;
    // For the list of a combo box, `itemHeight` is the height of the item, not of its text.
    return {width, qMax(itemHeight, option.fontMetrics.height() + Theme::step * 2)};
}
