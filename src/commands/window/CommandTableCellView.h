#pragma once

#include <QStyledItemDelegate>

/// Draws a row in the list: a dot that is green if the command is enabled, the name, and the phrases below it.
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
