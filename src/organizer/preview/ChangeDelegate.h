#pragma once

#include <QStyledItemDelegate>

/// Draws a table cell whose text is a file's old name, a line break, and what will happen to it. Both lines are
/// shortened in the middle, because long names often differ only at the end. A text without a line break is a heading.
class ChangeDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;
};
