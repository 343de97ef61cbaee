#include "commands/window/CommandTableCellView.h"

#include "ui/Theme.h"

#include <QPainter>

QSize CommandTableCellView::sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const
{
    return {0, Theme::step * 11};
}

void CommandTableCellView::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    constexpr int gap = Theme::step * 2;
    constexpr QSize dotSize(8, 8);
    option.widget->style()->drawPrimitive(QStyle::PE_PanelItemViewItem, &option, painter, option.widget);
    const QRect space = option.rect.adjusted(gap, Theme::step, -gap, -Theme::step);

    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(QColor(index.data(enabledRole).toBool() ? Theme::Color::success : Theme::Color::disabledText));
    painter->drawEllipse(QStyle::alignedRect(option.direction, Qt::AlignLeft | Qt::AlignVCenter, dotSize, space));

    const auto drawLine = [&](Role role, Theme::Text size, const QColor& color, Qt::Alignment half) {
        const QSize lineSize(space.width() - dotSize.width() - gap, space.height() / 2);
        painter->setFont(Theme::font(size));
        painter->setPen(color);
        painter->drawText(
            QStyle::alignedRect(option.direction, Qt::AlignRight | half, lineSize, space),
            Qt::AlignVCenter | Qt::TextSingleLine,
            painter->fontMetrics().elidedText(index.data(role).toString(), Qt::ElideRight, lineSize.width()));
    };
    drawLine(nameRole, Theme::Text::body, Theme::Color::text, Qt::AlignTop);
    drawLine(phrasesRole, Theme::Text::caption, Theme::Color::secondaryText, Qt::AlignBottom);
    painter->restore();
}
