#pragma once

#include <QStyledItemDelegate>

/// Draws a cell of a `RecordTable` whose text is an old name, a line break and what becomes of it. Both are shortened
/// in the middle, since long names often differ only in their ends. A text without a line break is a heading.
class ChangeDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;
};
