#include "platform/linux/mail/ThunderbirdMail.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "platform/linux/mail/MailboxNames.h"
#include "platform/linux/mail/MailFile.h"
#include "platform/linux/mail/Mork.h"

#include <algorithm>
#include <malloc.h>
#include <map>
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QThread>

using namespace Qt::StringLiterals;

namespace {
using Inbox = ThunderbirdProfile::Inbox;

// Bits in a row's flags.
constexpr uint isRead = 0x1, isAnswered = 0x2, isExpunged = 0x8, isReply = 0x10, isDeleted = 0x200000;

uint numberIn(const Mork::Row& row, QByteArrayView column)
{
    return row.value(column).toUInt(nullptr, 16);
}

/// When the last server received the email or, if that's unknown, when it was written.
uint dateOf(const Mork::Row& row)
{
    const uint received = numberIn(row, "dateReceived");
    return received ? received : numberIn(row, "date");
}

/// The email's own Message-ID. Empty if it has none, in which case Thunderbird makes one up.
QByteArray ownMessageId(const Mork::Row& row)
{
    const QByteArray id = row.value("message-id");
    return id.startsWith("md5:") ? QByteArray() : id;
}

Mork readIndex(const QString& mbox)
{
    constexpr int maxDelay = 3600; // in seconds; Thunderbird doesn't always update the index at once
    const QFileInfo index(mbox + u".msf"_s);
    const bool isOld = index.lastModified().secsTo(QFileInfo(mbox).lastModified()) > maxDelay;
    // Thunderbird sometimes rewrites the index, which takes a moment. The data about the whole mailbox comes last, so
    // the index is complete once that's there.
    for (int attempt = 0; index.exists() && !isOld && attempt < 20; ++attempt, QThread::msleep(100)) {
        if (std::optional<Mork> read = Mork::read(readFile(index.filePath()));
            read && !read->rows("ns:msg:db:table:kind:dbfolderinfo").isEmpty())
            return *read;
    }
    const QString why = !index.exists() ? qtTrId("mail.thunderbirdIndex.missing")
                        : isOld         ? qtTrId("mail.thunderbirdIndex.old")
                                        : qtTrId("mail.thunderbirdIndex.damaged");
    throw Error(qtTrId("mail.thunderbirdIndex").arg(why, index.filePath()));
}

/// Emails by their date and number, newest first.
using Rows = std::map<std::pair<qint64, quint32>, Mork::Row, std::greater<>>;

/// The emails that Thunderbird shows.
Rows visibleMails(const Mork& index)
{
    Rows visibleRows;
    for (const auto& [number, row] : index.rows("ns:msg:db:table:kind:msgs").asKeyValueRange()) {
        if (!(numberIn(row, "flags") & (isExpunged | isDeleted)))
            visibleRows.insert({{dateOf(row), number}, row});
    }
    return visibleRows;
}

/// Sets the fields that the index and the mbox have in common.
void copyFields(MailMessage& message, const MailFile& file)
{
    message.sender = file.sender();
    message.replyTo = file.replyTo();
    message.subject = file.subject();
    message.thread = file.thread();
}

/// Doesn't use the row's number, because that changes when Thunderbird repairs the mailbox.
QString idOf(const Mork::Row& row, const QString& mbox)
{
    return u"%1 %2 %3"_s.arg(mbox, QString::number(dateOf(row)), QString::fromUtf8(row.value("message-id")));
}

/// The part of an email that is in the index.
MailMessage messageOf(const Mork::Row& row, const Inbox& inbox)
{
    const QByteArray id = ownMessageId(row);
    const uint flags = numberIn(row, "flags");
    MailMessage message{.id = idOf(row, inbox.mbox),
                        .file = inbox.mbox,
                        .deliveredTo = inbox.address,
                        .received = QDateTime::fromSecsSinceEpoch(dateOf(row), Qt::UTC),
                        .isUnread = !(flags & isRead),
                        .isAnswered = (flags & isAnswered) != 0};
    copyFields(message, MailFile::fromHeaders("From: " + row.value("sender") + "\nReply-To: " + row.value("replyTo") +
                                              "\nSubject: " + (flags & isReply ? "Re: " : "") + row.value("subject") +
                                              "\nReferences: " + row.value("references") +
                                              (id.isEmpty() ? QByteArray() : "\nMessage-ID: <" + id + '>') + "\n\n"));
    return message;
}

/// Whether this email in the mbox is the one from the index.
bool isSameMail(const MailFile& file, const Mork::Row& row, const MailMessage& message)
{
    const QByteArray id = ownMessageId(row);
    const QString subject = message.subject.section(u"Re: "_s, -1); // the index leaves out "Re[2]: "
    return file.sender().address == message.sender.address &&
           (id.isEmpty() ? file.subject().endsWith(subject) : file.hasId(id));
}

/// The index doesn't know the position of a new email yet, but it's near the end of the mbox.
std::optional<MailFile> searchFromEnd(const Mork::Row& row, const MailMessage& message)
{
    constexpr qint64 maxDistance = 32 << 20;
    const QByteArray id = ownMessageId(row);
    QFile mbox(message.file);
    if (id.isEmpty() || !mbox.open(QIODevice::ReadOnly))
        return {};
    const qint64 start = std::max<qint64>(0, mbox.size() - maxDistance);
    mbox.seek(start);
    const QByteArray end = '\n' + mbox.read(maxDistance);
    qsizetype position = end.size();
    while (position > 0 && (position = end.lastIndexOf(id, position - 1)) >= 0 &&
           (position = end.lastIndexOf("\nFrom ", position)) >= 0) {
        if (std::optional<MailFile> file = MailFile::open(message.file, start + position);
            file && isSameMail(*file, row, message))
            return file; // other matches reply to this email or quote it
    }
    return {};
}

std::optional<MailFile> fileOf(const Mork::Row& row, const MailMessage& message)
{
    bool hasPosition = false;
    const qint64 position = row.value("storeToken").toLongLong(&hasPosition);
    std::optional<MailFile> file = hasPosition ? MailFile::open(message.file, position) : std::nullopt;
    return file && isSameMail(*file, row, message) ? std::move(file) : searchFromEnd(row, message);
}

/// Adds what the index lacks, and prefers the email's own data where it's more accurate. Returns false if the email was
/// deleted but the index doesn't say so yet. That happens in "Inbox", which is for accounts that don't leave emails on
/// the server.
bool completeMessage(MailMessage& message, const Mork::Row& row, qsizetype textLength)
{
    static const QRegularExpression escaped(u"^>(>*From )"_s, QRegularExpression::MultilineOption);
    const std::optional<MailFile> file = fileOf(row, message);
    if (!file)
        return true;
    copyFields(message, *file);
    message.text = firstCharacters(file->text().replace(escaped, u"\\1"_s), textLength);
    message.invitation = file->invitation();
    message.isCancellation = file->isCancellation();
    if (message.deliveredTo.isEmpty())
        message.deliveredTo = file->deliveredTo();
    return !message.file.endsWith(u"/Inbox") || !file->isExpunged();
}

QList<MailMessage> listOf(const Inbox& inbox, const MailQuery& query, const std::stop_token& stop)
{
    const auto returnMemory = qScopeGuard([] { malloc_trim(0); }); // the heap would keep hundreds of megabytes
    const Mork index = readIndex(inbox.mbox);
    QList<MailMessage> messages;
    for (const auto& [when, row] : visibleMails(index)) {
        const bool isTooOld = query.since.isValid() && when.first < query.since.toSecsSinceEpoch();
        if (isTooOld || messages.size() >= query.limit || stop.stop_requested())
            break;
        MailMessage message = messageOf(row, inbox);
        if (query.matches(message.sender, message.subject) && completeMessage(message, row, query.textLength))
            messages.append(message);
    }
    return messages;
}
} // namespace

QList<MailMessage> ThunderbirdMail::list(const ThunderbirdProfile& profile, const MailQuery& query,
                                         std::stop_token stop)
{
    if (query.isOnlyNew) // everything here was already picked up by Thunderbird
        return {};
    if (!query.mailbox.isEmpty() && !MailboxNames::isInbox(query.mailbox))
        throw Error(qtTrId("mail.thunderbirdInboxOnly"));

    QList<MailMessage> messages, unreadable;
    for (const Inbox& inbox : profile.inboxes) {
        try {
            QList<MailMessage> merged;
            std::ranges::merge(messages, listOf(inbox, query, stop), std::back_inserter(merged), std::greater(),
                               &MailMessage::received, &MailMessage::received);
            messages = merged;
        } catch (const Error& error) { // one unreadable account must not hide the others
            unreadable.append({.file = inbox.mbox,
                               .subject = error.message().simplified(),
                               .received = QDateTime::currentDateTimeUtc()});
        }
    }
    if (stop.stop_requested())
        throw Error(qtTrId("mail.stopped"));
    if (messages.isEmpty() && !unreadable.isEmpty())
        throw Error(unreadable.first().subject);
    if (messages.size() > query.limit)
        messages.resize(query.limit);
    return query.matchesAll() ? unreadable + messages : messages;
}

bool ThunderbirdMail::contains(const MailMessage& message)
{
    return MailboxNames::isInbox(QFileInfo(message.file).fileName());
}

std::optional<MailMessage> ThunderbirdMail::current(const MailMessage& message)
{
    const Inbox inbox{message.file, message.deliveredTo};
    const auto returnMemory = qScopeGuard([] { malloc_trim(0); });
    const Mork index = readIndex(inbox.mbox);
    for (const auto& [when, row] : visibleMails(index)) {
        if (idOf(row, inbox.mbox) != message.id)
            continue;
        MailMessage current = messageOf(row, inbox);
        if (current.sender.address == message.sender.address &&
            completeMessage(current, row, std::numeric_limits<qsizetype>::max()))
            return current;
    }
    return {};
}
