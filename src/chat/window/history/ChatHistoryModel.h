#pragma once

#include "chat/ChatConversation.h"

#include <QAbstractListModel>

/// The stored conversations as rows, below the names of the days they belong to.
class ChatHistoryModel : public QAbstractListModel
{
    Q_OBJECT

public:
    enum Role { isHeaderRole = Qt::UserRole, updatedRole, isUnstoredRole, idRole };

    using QAbstractListModel::QAbstractListModel;

    /// The newest first.
    void setConversations(const QList<ChatConversation>& conversations);
    /// Leaves those whose title contains the text; an empty one leaves all.
    void setQuery(const QString& query);

    /// An invalid one when the conversation isn't among the rows.
    QModelIndex indexOf(const QUuid& id) const;

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    struct Row
    {
        const char* header;         ///< of a group, or null
        qsizetype conversation = 0; ///< the place of one in the list
    };

    void arrange();

    QList<ChatConversation> m_conversations;
    QString m_query;
    QList<Row> m_rows;
};
