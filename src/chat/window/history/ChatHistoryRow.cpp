/*
 * Paints the rows of the chat history. A header row gets one caption line and ends there; a
 * conversation gets the style's background, its title in the upper half, its age in the lower
 * half, and a trash icon if it's hovered or selected. Positions are worked out for a left-to-right
 * window and mirrored through QStyle. `deleteIconRect` is public because the sidebar tests clicks
 * against the same square that is painted here, so both have to use it.
 */
#include "chat/window/history/ChatHistoryRow.h"

#include "base/text/RelativeTime.h"
#include "chat/window/history/ChatHistoryModel.h"
#include "ui/Symbol.h"

#include <QPainter>

namespace {

constexpr int headerHeight = Theme::step * 9;
constexpr int rowHeight = Theme::step * 12;
constexpr int padding = Theme::step * 3;
constexpr int markSize = Theme::step * 7;

void drawLine(QPainter& painter, const QRect& rect, Qt::LayoutDirection direction, const QString& text)
{
    // A title's language can have a different direction from the window's.
    painter.setLayoutDirection(text.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight);
    // `visualAlignment` has already picked the side from the window's direction. Without
    // `AlignAbsolute`, the painter would flip it again for a right-to-left text. `simplified`
    // turns line breaks into spaces, so the text stays on one line.
    painter.drawText(rect,
                     QStyle::visualAlignment(direction, Qt::AlignLeft) | Qt::AlignAbsolute | Qt::AlignVCenter |
                         Qt::TextSingleLine,
                     painter.fontMetrics().elidedText(text.simplified(), Qt::ElideRight, rect.width()));
}

} // namespace

QRect ChatHistoryRow::deleteIconRect(const QRect& row, Qt::LayoutDirection direction)
{
    return QStyle::alignedRect(direction, Qt::AlignRight | Qt::AlignVCenter, {markSize, markSize},
                               row.adjusted(Theme::step, 0, -Theme::step, 0));
}

QSize ChatHistoryRow::sizeHint(const QStyleOptionViewItem&, const QModelIndex& index) const
{
    // Only the height counts, because a list with a single column stretches its rows to the
    // viewport.
    return {0, index.data(ChatHistoryModel::isHeaderRole).toBool() ? headerHeight : rowHeight};
}

void ChatHistoryRow::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    const QRect space = option.rect.adjusted(padding, 0, -padding, 0);
    const QString text = index.data().toString();
    painter->save();
    if (index.data(ChatHistoryModel::isHeaderRole).toBool()) {
        QFont font = Theme::font(Theme::Text::caption);
        font.setWeight(QFont::DemiBold);
        painter->setFont(font);
        painter->setPen(Theme::Color::secondaryText);
        // Pushes the name down by three of the header's nine steps, closer to the group below it.
        drawLine(*painter, space.adjusted(0, Theme::step * 3, 0, 0), option.direction, text);
        return painter->restore();
    }

    option.widget->style()->drawPrimitive(QStyle::PE_PanelItemViewItem, &option, painter, option.widget);
    const bool hasMark = option.state & (QStyle::State_MouseOver | QStyle::State_Selected);
    // The icon's square starts 1 + 7 = 8 steps from the row's edge. The texts already end 3 steps
    // from it, so taking away 6 more leaves a gap of one step.
    const int markWidth = hasMark ? markSize - Theme::step : 0;
    const QRect texts =
        QStyle::visualRect(option.direction, space, space.adjusted(0, Theme::step + 2, -markWidth, -Theme::step - 2));
    painter->setFont(Theme::font(Theme::Text::body));
    painter->setPen(Theme::Color::text);
    // The halves don't overlap: with a height of 36, the title gets pixels 0 to 18 and the line
    // below it 19 to 35.
    drawLine(*painter, texts.adjusted(0, 0, 0, -texts.height() / 2 + 1), option.direction, text);
    painter->setFont(Theme::font(Theme::Text::caption));
    painter->setPen(Theme::Color::secondaryText);
    const QDateTime updated = index.data(ChatHistoryModel::updatedRole).toDateTime();
    QString state = relativeTime(updated, QDateTime::currentDateTime());
    if (index.data(ChatHistoryModel::isUnstoredRole).toBool())
        state = qtTrId("chat.untilQuit").arg(state);
    drawLine(*painter, texts.adjusted(0, texts.height() / 2 + 1, 0, 0), option.direction, state);
    if (hasMark)
        drawIcon(*painter, deleteIconRect(option.rect, option.direction), icon(Symbol::trash), {16, 16},
                 Theme::Color::iconDefault);
    painter->restore();
}
