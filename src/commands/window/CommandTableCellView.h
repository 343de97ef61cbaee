#pragma once

#include <QStyledItemDelegate>

/// Draws a row of the list: a dot that is green while the command is enabled, its name, and its phrases below.
class CommandTableCellView : public QStyledItemDelegate
{
public:
    enum Role {
        nameRole = Qt::DisplayRole,
        phrasesRole = Qt::AccessibleDescriptionRole,
        enabledRole = Qt::UserRole,
        idRole
    };

    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
};
