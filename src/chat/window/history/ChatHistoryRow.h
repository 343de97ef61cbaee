#pragma once

#include <QStyledItemDelegate>

/// Draws a row of the history: a conversation's title and age, with a mark that deletes it while the pointer is there,
/// or the name of a group.
class ChatHistoryRow : public QStyledItemDelegate
{
    Q_OBJECT

public:
    using QStyledItemDelegate::QStyledItemDelegate;

    static QRect deleteMark(const QRect& row, Qt::LayoutDirection direction);

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
};
