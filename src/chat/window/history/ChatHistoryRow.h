#pragma once

#include <QStyledItemDelegate>

/// Draws a row in the history: the name of a group, or a conversation's title and age. Under the pointer, a
/// conversation also has a delete button.
class ChatHistoryRow : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    static QRect deleteIconRect(const QRect& row, Qt::LayoutDirection direction);

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
};
