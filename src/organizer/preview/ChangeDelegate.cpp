/*
 * Paints a cell in two layers: the style draws the item with its text removed, and then the text
 * goes on top in one or two lines of its own. Without the clearing in the style option, the base
 * class would draw the same text underneath.
 */
#include "organizer/preview/ChangeDelegate.h"

#include "ui/table/RecordModel.h"

#include <QPainter>

void ChangeDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    QStyledItemDelegate::paint(painter, option, index);

    // The cast is unchecked, so the view must use a RecordModel directly, without a proxy model in
    // between.
    const TableCell cell = static_cast<const RecordModel*>(index.model())->cell(index);
    const auto draw = [&](const QString& text, const QFont& font, DynamicColor color, const QRect& place) {
        painter->setFont(font);
        painter->setPen(cell.isEnabled ? color : Theme::Color::disabledText);
        // Cutting the text first limits the work of measuring a very long one.
        painter->drawText(place, Qt::AlignVCenter | Qt::TextSingleLine,
                          QFontMetrics(font).elidedText(text.left(1000), Qt::ElideMiddle, place.width()));
    };
    const QRect area = option.rect.adjusted(Theme::step * 2, Theme::step, -Theme::step * 2, -Theme::step);
    // Each line gives up one half: with a height of 41, half is 20, and both lines are 21 high and
    // share the middle pixel row.
    const int half = area.height() / 2;
    QFont smallFont = Theme::font(Theme::Text::caption);

    painter->save();
    if (const qsizetype lineBreak = cell.text.indexOf(u'\n'); lineBreak >= 0) {
        draw(cell.text.first(lineBreak), smallFont, Theme::Color::secondaryText, area.adjusted(0, 0, 0, -half));
        draw(cell.text.sliced(lineBreak + 1), Theme::font(Theme::Text::body), Theme::Color::text,
             area.adjusted(0, half, 0, 0));
    } else {
        smallFont.setWeight(QFont::DemiBold);
        draw(cell.text, smallFont, Theme::Color::accentText, area);
    }
    painter->restore();
}

/// Leaves only the background to the style.
void ChangeDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    option->text.clear();
    option->state.setFlag(QStyle::State_HasFocus, false);
}
