#include "platform/linux/mail/ThunderbirdInbox.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "platform/linux/mail/MailFile.h"
#include "platform/linux/mail/Mork.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>
#include <QThread>

using namespace Qt::StringLiterals;
using Mime::Owned;

namespace {
// Among the flags of a row.
constexpr uint isRead = 0x1, isAnswered = 0x2, isExpunged = 0x8, isReply = 0x10, isDeleted = 0x200000;

uint numberIn(const Mork::Row& row, QByteArrayView column)
{
    return row.value(column).toUInt(nullptr, 16);
}

/// When the last server took it, else when it was written.
uint dateOf(const Mork::Row& row)
{
    const uint received = numberIn(row, "dateReceived");
    return received ? received : numberIn(row, "date");
}

Mork readIndex(const QString& mbox)
{
    const QFileInfo index(mbox + u".msf"_s);
    const auto refuse = [&](const QString& why) {
        throw Error(qtTrId("mail.thunderbirdIndex").arg(why, index.filePath()));
    };
    if (!index.exists())
        refuse(qtTrId("mail.thunderbirdIndex.missing"));
    constexpr int muchOlder = 3600; // in seconds
    if (index.lastModified().secsTo(QFileInfo(mbox).lastModified()) > muchOlder)
        refuse(qtTrId("mail.thunderbirdIndex.old"));
    // Now and then Thunderbird writes it anew, which takes moments. What tells of the whole mailbox comes last.
    for (int attempt = 0; attempt < 20; ++attempt, QThread::msleep(100)) {
        if (std::optional<Mork> read = Mork::read(readFile(index.filePath()));
            read && !read->rows("ns:msg:db:table:kind:dbfolderinfo").isEmpty())
            return *read;
    }
    refuse(qtTrId("mail.thunderbirdIndex.damaged"));
    Q_UNREACHABLE();
}

/// The mails that Thunderbird shows.
QHash<quint32, Mork::Row> shownIn(const Mork& index)
{
    auto rows = index.rows("ns:msg:db:table:kind:msgs");
    rows.removeIf([](const auto& each) { return numberIn(each.value(), "flags") & (isExpunged | isDeleted); });
    return rows;
}

QString decoded(const QByteArray& header)
{
    const Owned<char> text(g_mime_utils_header_decode_text(nullptr, header.left(Mime::longestList).constData()));
    return QString::fromUtf8(text.get()).simplified();
}

QList<MailAddress> addressesIn(const QByteArray& header)
{
    const Owned<InternetAddressList> list(
        internet_address_list_parse(nullptr, header.left(Mime::longestList).constData()));
    return Mime::addressesOf(list.get());
}

/// What the index tells of a mail.
MailMessage messageOf(const Mork::Row& row, quint32 key, const ThunderbirdProfile::Inbox& inbox)
{
    static const QRegularExpression id(u"<([^<>]+)>"_s);
    Mime::initialize();
    const QByteArray sender = row.value("sender");
    const uint flags = numberIn(row, "flags");
    MailMessage message{.file = u"%1/%2"_s.arg(inbox.mbox).arg(key),
                        .sender = addressesIn(sender).value(0, {.name = decoded(sender)}),
                        .replyTo = addressesIn(row.value("replyTo")),
                        .deliveredTo = inbox.address,
                        .subject = (flags & isReply ? u"Re: "_s : QString()) + decoded(row.value("subject")),
                        .received = QDateTime::fromSecsSinceEpoch(dateOf(row), Qt::UTC),
                        .isUnread = !(flags & isRead),
                        .isAnswered = (flags & isAnswered) != 0};
    for (const QRegularExpressionMatch& match : id.globalMatch(QString::fromUtf8(row.value("references"))))
        message.thread << match.captured(1);
    message.thread << QString::fromUtf8(row.value("message-id"));
    message.id = message.file + u' ' + message.thread.last();
    return message;
}

/// Whether a file is the mail in the index, which makes an id for those that have none.
bool isSame(const MailFile& file, const MailMessage& message)
{
    const QString id = message.thread.last();
    return file.hasId(id.toUtf8()) || (id.startsWith(u"md5:") && file.subject() == message.subject &&
                                       file.sender().address == message.sender.address);
}

/// A new mail has no place in the index yet, but lies at the end of the mbox.
std::optional<MailFile> soughtFromEnd(const QString& mbox, const MailMessage& message)
{
    constexpr qint64 furthest = 32 << 20;
    QFile file(mbox);
    if (!file.open(QIODevice::ReadOnly))
        return {};
    const qint64 start = std::max<qint64>(0, file.size() - furthest);
    file.seek(start);
    const QByteArray end = '\n' + file.read(furthest);
    const QByteArray id = message.thread.last().toUtf8();
    for (qsizetype place = end.lastIndexOf(id); place > 0; place = end.lastIndexOf(id, place - 1)) {
        place = end.lastIndexOf("\nFrom ", place);
        if (place < 0)
            return {};
        if (std::optional<MailFile> found = MailFile::openIn(mbox, start + place); found && isSame(*found, message))
            return found;
        if (place == 0)
            return {};
    }
    return {};
}

std::optional<MailFile> fileOf(const QString& mbox, const Mork::Row& row, const MailMessage& message)
{
    bool hasPlace = false;
    if (const qint64 place = row.value("storeToken").toLongLong(&hasPlace); hasPlace) {
        if (std::optional<MailFile> file = MailFile::openIn(mbox, place); file && isSame(*file, message))
            return file;
    }
    return soughtFromEnd(mbox, message);
}

/// Takes from the mail itself what it says better, or alone. False when it was deleted and the index doesn't tell yet,
/// which happens in an account that leaves no mail on its server.
bool complete(MailMessage& message, const Mork::Row& row, const QString& mbox, qsizetype textLength)
{
    static const QRegularExpression escaped(u"^>(>*From )"_s, QRegularExpression::MultilineOption);
    const std::optional<MailFile> file = fileOf(mbox, row, message);
    if (!file)
        return true;
    message.sender = file->sender();
    message.replyTo = file->replyTo();
    message.subject = file->subject();
    message.text = firstCharacters(file->text().replace(escaped, u"\\1"_s), textLength);
    message.invitation = file->invitation();
    message.isCancellation = file->isCancellation();
    if (message.deliveredTo.isEmpty())
        message.deliveredTo = file->deliveredTo();
    return !mbox.endsWith(u"/Inbox") || !file->isExpunged();
}
} // namespace

QList<MailMessage> ThunderbirdInbox::list(const MailQuery& query, std::stop_token stop) const
{
    const Mork index = readIndex(m_inbox.mbox);
    const QHash<quint32, Mork::Row> rows = shownIn(index);
    std::vector<std::pair<uint, quint32>> newestFirst;
    for (const auto& [key, row] : rows.asKeyValueRange())
        newestFirst.emplace_back(dateOf(row), key);
    std::ranges::sort(newestFirst, std::greater());

    QList<MailMessage> found;
    for (const auto& [date, key] : newestFirst) {
        if (stop.stop_requested())
            throw Error(qtTrId("mail.stopped"));
        if (found.size() >= query.limit || (query.since.isValid() && date < query.since.toSecsSinceEpoch()))
            break;
        const Mork::Row row = rows.value(key);
        MailMessage message = messageOf(row, key, m_inbox);
        if ((!query.sender.isEmpty() && !message.sender.isMeantBy(query.sender)) ||
            (!query.subject.isEmpty() && message.subject != query.subject.simplified()))
            continue;
        if (complete(message, row, m_inbox.mbox, query.textLength))
            found.append(message);
    }
    return found;
}

std::optional<MailMessage> ThunderbirdInbox::current(const MailMessage& message) const
{
    const Mork index = readIndex(m_inbox.mbox);
    const quint32 key = message.file.section(u'/', -1).toUInt();
    const Mork::Row row = shownIn(index).value(key);
    MailMessage found = messageOf(row, key, m_inbox);
    const bool isThere =
        found.id == message.id && complete(found, row, m_inbox.mbox, std::numeric_limits<qsizetype>::max());
    return isThere ? std::optional(found) : std::nullopt;
}
