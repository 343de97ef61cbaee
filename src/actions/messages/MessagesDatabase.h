#pragma once

#include "storage/SqliteDatabase.h"

/// A message, or a chat with its latest message.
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

/// Another program's database of chats, opened read-only. Every call blocks, and throws a SqliteError if it fails.
class MessagesDatabase
{
public:
    explicit MessagesDatabase(const QString& path) : m_database(path, SqliteDatabase::readOnly) {}

    /// Returns all chats with their latest messages, newest first.
    QList<ChatLine> chats(qint64 limit);
    /// Returns the latest messages from chats whose identifier or name contains this text, newest first.
    QList<ChatLine> messagesWith(const QString& recipient, qint64 limit);

private:
    SqliteDatabase m_database;
};
