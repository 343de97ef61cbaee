#include "actions/messages/MessagesDatabase.h"

#include "actions/messages/MessageText.h"

using namespace Qt::StringLiterals;

namespace {
/// The first columns of both queries. Dates are stored in nanoseconds since 2001.
const QString selectLine =
    u"SELECT m.text, m.attributedBody, datetime(m.date / 1000000000 + 978307200, 'unixepoch', 'localtime'), "
    "m.is_from_me, "_s;

ChatLine lineOf(const SqliteStatement& row)
{
    ChatLine line{.text = row.text(0), .date = row.text(2), .isFromMe = row.integer(3) == 1};
    if (const QByteArray archive = row.bytes(1); line.text.isEmpty() && !archive.isEmpty())
        line.text = MessageText::decodeAttributedBody(archive).value_or(QString());
    return line;
}
} // namespace

QList<ChatLine> MessagesDatabase::chats(qint64 limit)
{
    SqliteStatement row(m_database, selectLine + uR"(
            c.display_name, c.chat_identifier, m.cache_has_attachments, m.associated_message_type
        FROM chat c
        JOIN message m ON m.ROWID = (
            SELECT cmj.message_id FROM chat_message_join cmj
            JOIN message latest ON cmj.message_id = latest.ROWID
            WHERE cmj.chat_id = c.ROWID
            ORDER BY latest.date DESC LIMIT 1)
        ORDER BY m.date DESC LIMIT ?)"_s,
                        {limit});
    QList<ChatLine> lines;
    while (row.next()) {
        ChatLine& line = lines.emplaceBack(lineOf(row));
        line.chatName = row.text(4);
        line.chatIdentifier = row.text(5);
        line.hasAttachments = row.integer(6) == 1;
        line.isReaction = row.integer(7) != 0;
    }
    return lines;
}

QList<ChatLine> MessagesDatabase::messagesWith(const QString& recipient, qint64 limit)
{
    const QString pattern = u'%' + recipient + u'%';
    SqliteStatement row(m_database, selectLine + uR"(h.id
        FROM message m
        JOIN chat_message_join cmj ON m.ROWID = cmj.message_id
        JOIN chat c ON cmj.chat_id = c.ROWID
        LEFT JOIN handle h ON m.handle_id = h.ROWID
        WHERE c.chat_identifier LIKE ? OR c.display_name LIKE ?
        ORDER BY m.date DESC LIMIT ?)"_s,
                        {pattern, pattern, limit});
    QList<ChatLine> lines;
    while (row.next())
        lines.emplaceBack(lineOf(row)).sender = row.text(4);
    return lines;
}
