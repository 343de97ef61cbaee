/*
 * Paints items, headers and tabs for `Style`. Items and tabs are painted one by one, yet a
 * selected row and the track of a tab bar have to look like a single rounded shape. Each piece
 * therefore draws a shape that reaches past its inner edges and clips it to its own rectangle, so
 * that corners show only at the outer ends. Which edges are outer depends on the position of the
 * piece and on the layout direction.
 */
#include "ui/style/Views.h"

#include "ui/style/Buttons.h"
#include "ui/style/Shapes.h"
#include "ui/Theme.h"

#include <QHeaderView>
#include <QTableView>

namespace {

constexpr int itemRadius = 6;
constexpr int headerPadding = Theme::step + 2;

/// The cells of a selected row look like one shape, which is rounded only at its ends.
QRect selectionShape(const QStyleOptionViewItem& option)
{
    // An item with an invalid position counts as both first and last, so it is rounded at both
    // ends.
    bool isFirst =
        option.viewItemPosition != QStyleOptionViewItem::Middle && option.viewItemPosition != QStyleOptionViewItem::End;
    bool isLast = option.viewItemPosition != QStyleOptionViewItem::Middle &&
                  option.viewItemPosition != QStyleOptionViewItem::Beginning;
    // Tables don't say which position a cell has in its row.
    if (const auto* table = qobject_cast<const QTableView*>(option.widget);
        table && table->selectionBehavior() == QAbstractItemView::SelectRows) {
        // The visual index is the place on the screen. It differs from the model's column once the
        // user or the code has moved columns.
        const int visualIndex = table->horizontalHeader()->visualIndex(option.index.column());
        isFirst = visualIndex == 0;
        isLast = visualIndex == table->horizontalHeader()->count() - 1;
    }
    // Pushes the rounded corners out of the cell, where the caller's clipping removes them. A
    // middle cell from x = 100 to 199 gets a shape from 88 to 211, whose curves end 6 pixels
    // before they reach the cell.
    const int overhang = itemRadius * 2;
    const bool isLeftToRight = option.direction == Qt::LeftToRight;
    return option.rect.adjusted((isLeftToRight ? isFirst : isLast) ? 0 : -overhang, 0,
                                (isLeftToRight ? isLast : isFirst) ? 0 : overhang, 0);
}

} // namespace

void Views::drawItemPanel(QPainter& painter, const QStyleOptionViewItem& option)
{
    painter.save();
    // Intersecting keeps any clipping that the view has already set, and `restore` below brings it
    // back.
    painter.setClipRect(option.rect, Qt::IntersectClip);
    if (option.backgroundBrush.style() != Qt::NoBrush)
        painter.fillRect(option.rect, option.backgroundBrush);
    // Drawn over the item's own background. A selected item gets no additional hover tint.
    if (option.state & QStyle::State_Selected) {
        const bool isActive = option.state & QStyle::State_Active;
        Shapes::box(painter, selectionShape(option), itemRadius,
                    isActive ? Theme::Color::selection : Theme::Color::pressedTint);
    } else if (option.state & QStyle::State_MouseOver && option.state & QStyle::State_Enabled &&
               !qobject_cast<const QTableView*>(option.widget)) {
        Shapes::box(painter, selectionShape(option), itemRadius, Theme::Color::hoverTint);
    }
    painter.restore();
}

void Views::drawAlternateRow(QPainter& painter, const QStyleOptionViewItem& option)
{
    if (option.features & QStyleOptionViewItem::Alternate)
        painter.fillRect(option.rect, option.palette.alternateBase());
}

void Views::drawBranch(QPainter& painter, const QStyleOption& option)
{
    // Nothing is drawn for items without children, so the tree has no connecting lines.
    if (!(option.state & QStyle::State_Children))
        return;
    const Qt::ArrowType closed = option.direction == Qt::RightToLeft ? Qt::LeftArrow : Qt::RightArrow;
    Shapes::chevron(painter, option.rect, option.state & QStyle::State_Open ? Qt::DownArrow : closed,
                    Theme::Color::iconDefault);
}

void Views::drawHeaderSection(QPainter& painter, const QStyleOptionHeader& option)
{
    painter.fillRect(option.rect, option.palette.base());
    const QRect& rect = option.rect;
    // `bottom()` is the last row of pixels inside the rectangle. With a top of 0 and a height of
    // 28, it is 27.
    painter.fillRect(rect.left(), rect.bottom(), rect.width(), 1, QColor(Theme::Color::hairline));
}

void Views::drawHeaderLabel(QPainter& painter, const QStyleOptionHeader& option)
{
    const QRect rect = option.rect.adjusted(headerPadding, 0, -headerPadding, 0);
    painter.setPen(Theme::Color::secondaryText);
    // `Style::polish` sets a leading alignment by default, and `visualAlignment` turns that into
    // left or right. The text is shortened to the width that remains between the paddings.
    painter.drawText(rect, QStyle::visualAlignment(option.direction, option.textAlignment) | Qt::AlignVCenter,
                     option.fontMetrics.elidedText(option.text, Qt::ElideRight, rect.width()));
}

void Views::drawTab(QPainter& painter, const QStyleOptionTab& option)
{
    // Works like the overhang in `selectionShape`: it has to be larger than the radius, so that no
    // curve shows where two tabs meet.
    const int overhang = Theme::controlRadius * 2;
    const bool isLeftToRight = option.direction == Qt::LeftToRight;
    const bool isFirst =
        option.position == QStyleOptionTab::Beginning || option.position == QStyleOptionTab::OnlyOneTab;
    const bool isLast = option.position == QStyleOptionTab::End || option.position == QStyleOptionTab::OnlyOneTab;
    const QRect track = option.rect.adjusted((isLeftToRight ? isFirst : isLast) ? 0 : -overhang, 0,
                                             (isLeftToRight ? isLast : isFirst) ? 0 : overhang, 0);
    painter.save();
    painter.setClipRect(option.rect, Qt::IntersectClip);
    Shapes::box(painter, track, Theme::controlRadius, Theme::Color::track);
    // The segment lies 2 pixels inside the track, and its radius is smaller by the same amount, so
    // that the two curves run parallel.
    const QRect segment = option.rect.adjusted(2, 2, -2, -2);
    const int radius = Theme::controlRadius - 2;
    if (option.state & QStyle::State_Selected)
        Shapes::box(painter, segment, radius, Theme::Color::control, Theme::Color::hairline);
    else if (option.state & QStyle::State_MouseOver && option.state & QStyle::State_Enabled)
        Shapes::box(painter, segment, radius, Theme::Color::hoverTint);
    // Comes last, because the segment's fill would otherwise cover the ring.
    if (Buttons::showsFocus(option.state))
        Shapes::focusRing(painter, segment, radius);
    painter.restore();
}

void Views::drawTabLabel(QPainter& painter, const QStyleOptionTab& option)
{
    const bool isEnabled = option.state & QStyle::State_Enabled;
    const bool isSelected = option.state & QStyle::State_Selected;
    // Being disabled takes precedence, so a selected tab that is disabled is gray too.
    const QColor color = !isEnabled   ? Theme::Color::disabledText
                         : isSelected ? Theme::Color::text
                                      : Theme::Color::secondaryText;
    Shapes::label(painter, option.rect.adjusted(Theme::step * 2, 0, -Theme::step * 2, 0), Qt::AlignCenter, option.text,
                  option.icon, option.iconSize, color);
}
