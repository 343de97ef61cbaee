#pragma once

#include "storage/SqliteDatabase.h"

/// A message, or a chat by its latest one.
struct ChatLine
{
    QString chatName = {};
    QString chatIdentifier = {};
    QString sender = {};
    QString text = {};
    QString date = {}; ///< local time, "yyyy-MM-dd HH:mm:ss"
    bool isFromMe = false;
    bool hasAttachments = false;
    bool isReaction = false;
};

/// Another program's database of chats; it is never written. Every call blocks, and throws a SqliteError.
class MessagesDatabase
{
public:
    explicit MessagesDatabase(const QString& path) : m_database(path, SqliteDatabase::readOnly) {}

    /// Each chat with its latest message, the newest first.
    QList<ChatLine> chats(qint64 limit);
    /// The latest messages of the chats whose identifier or name holds this text, the newest first.
    QList<ChatLine> messagesWith(const QString& recipient, qint64 limit);

private:
    SqliteDatabase m_database;
};
