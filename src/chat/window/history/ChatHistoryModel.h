#pragma once

#include "chat/ChatConversation.h"

#include <QAbstractListModel>

/// The stored conversations as rows, grouped by day.
class ChatHistoryModel : public QAbstractListModel
{
public:
    enum Role { isHeaderRole = Qt::UserRole, updatedRole, isUnstoredRole, idRole };

    using QAbstractListModel::QAbstractListModel;

    /// The newest conversation has to come first.
    void setConversations(const QList<ChatConversation>& conversations);
    /// Only shows conversations whose title contains the text. An empty string shows all.
    void setQuery(const QString& query);

    /// Invalid if the conversation isn't in one of the rows.
    QModelIndex indexOf(const QUuid& id) const;

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    struct Row
    {
        const char* header;         ///< the title of a group, or null
        qsizetype conversation = 0; ///< an index into the list of conversations
    };

    void arrange();

    QList<ChatConversation> m_conversations;
    QString m_query;
    QList<Row> m_rows;
};
