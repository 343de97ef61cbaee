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

/// What the index and the mbox both tell.
void take(MailMessage& message, const MailFile& file)
{
    message.sender = file.sender();
    message.replyTo = file.replyTo();
    message.subject = file.subject();
    message.thread = file.thread();
}

/// Thunderbird makes an id for mails that have none.
bool hasOwnId(const QByteArray& id)
{
    return !id.isEmpty() && !id.startsWith("md5:");
}

/// Not by the row's number: Thunderbird gives another when it repairs the mailbox.
QString idOf(const Mork::Row& row, const QString& mbox)
{
    return u"%1 %2 %3"_s.arg(mbox, QString::number(dateOf(row)), QString::fromUtf8(row.value("message-id")));
}

/// What the index tells of a mail.
MailMessage messageOf(const Mork::Row& row, const ThunderbirdProfile::Inbox& inbox)
{
    const QByteArray id = row.value("message-id");
    const uint flags = numberIn(row, "flags");
    MailMessage message{.id = idOf(row, inbox.mbox),
                        .file = inbox.mbox,
                        .deliveredTo = inbox.address,
                        .received = QDateTime::fromSecsSinceEpoch(dateOf(row), Qt::UTC),
                        .isUnread = !(flags & isRead),
                        .isAnswered = (flags & isAnswered) != 0};
    take(message, MailFile::ofHeaders("From: " + row.value("sender") + "\nReply-To: " + row.value("replyTo") +
                                      "\nSubject: " + (flags & isReply ? "Re: " : "") + row.value("subject") +
                                      "\nReferences: " + row.value("references") +
                                      (hasOwnId(id) ? "\nMessage-ID: <" + id + '>' : QByteArray()) + "\n\n"));
    return message;
}

/// Whether this mail of the mbox is the one that the index means.
bool isIt(const MailFile& file, const Mork::Row& row, const MailMessage& message)
{
    const QByteArray id = row.value("message-id");
    const QString subject = message.subject.section(u"Re: "_s, -1); // the index keeps no "Re[2]: "
    return file.sender().address == message.sender.address &&
           (hasOwnId(id) ? file.hasId(id) : file.subject().endsWith(subject));
}

/// A new mail has no place in the index yet, but lies at the end of the mbox.
std::optional<MailFile> soughtFromEnd(const QString& mbox, const Mork::Row& row, const MailMessage& message)
{
    constexpr qint64 furthest = 32 << 20;
    const QByteArray id = row.value("message-id");
    QFile file(mbox);
    if (!hasOwnId(id) || !file.open(QIODevice::ReadOnly))
        return {};
    const qint64 start = std::max<qint64>(0, file.size() - furthest);
    file.seek(start);
    const QByteArray end = '\n' + file.read(furthest);
    qsizetype place = end.size();
    while (place > 0 && (place = end.lastIndexOf(id, place - 1)) >= 0 &&
           (place = end.lastIndexOf("\nFrom ", place)) >= 0) {
        if (std::optional<MailFile> found = MailFile::openIn(mbox, start + place); found && isIt(*found, row, message))
            return found; // others answer or quote it
    }
    return {};
}

std::optional<MailFile> fileOf(const QString& mbox, const Mork::Row& row, const MailMessage& message)
{
    bool hasPlace = false;
    const qint64 place = row.value("storeToken").toLongLong(&hasPlace);
    std::optional<MailFile> file = hasPlace ? MailFile::openIn(mbox, place) : std::nullopt;
    return file && isIt(*file, row, message) ? std::move(file) : soughtFromEnd(mbox, row, message);
}

/// Takes from the mail itself what it says better, or alone. False when it was deleted and the index doesn't tell yet,
/// which happens in an account that leaves no mail on its server.
bool complete(MailMessage& message, const Mork::Row& row, const QString& mbox, qsizetype textLength)
{
    static const QRegularExpression escaped(u"^>(>*From )"_s, QRegularExpression::MultilineOption);
    const std::optional<MailFile> file = fileOf(mbox, row, message);
    if (!file)
        return true;
    take(message, *file);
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
        MailMessage message = messageOf(row, m_inbox);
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
    for (const Mork::Row& row : shownIn(index)) {
        if (idOf(row, m_inbox.mbox) != message.id)
            continue;
        MailMessage found = messageOf(row, m_inbox);
        if (found.sender.address == message.sender.address &&
            complete(found, row, m_inbox.mbox, std::numeric_limits<qsizetype>::max()))
            return found;
    }
    return {};
}
