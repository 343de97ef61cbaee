/*
 * Lists, searches, marks, moves and stores emails that are kept as one file each in Maildir
 * folders. An email's flags are part of its file name, so marking or moving it renames the file,
 * and a path from an earlier call can be out of date. Methods that take a message therefore look
 * for its file again by the id, the part of the name before the flags. Listing goes from cheap to
 * expensive: delivery times first, then the beginning of the file, and the whole email only if
 * those can't rule it out. Only the inbox's path is kept between calls.
 */
#include "platform/linux/mail/Maildir.h"

#include "base/EnumTable.h"
#include "base/Files.h"
#include "base/text/Text.h"
#include "base/text/UuidText.h"
#include "platform/linux/mail/MailboxNames.h"
#include "platform/linux/mail/MaildirFiles.h"
#include "platform/linux/mail/MailFile.h"

#include <fcntl.h>
#include <QDir>
#include <QRegularExpression>
#include <QUrl>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
constexpr auto flagLetters = enumTable<Mail::Mark, char16_t>({
    {Mail::Mark::flagged, u'F'},
    {Mail::Mark::read, u'S'},
    {Mail::Mark::answered, u'R'},
});

QString mailboxOf(const QString& path)
{
    // Drops the file name and the folder around it: "/mail/inbox/cur/170.a:2,S" gives
    // "/mail/inbox".
    return path.section(u'/', 0, -3);
}

bool isUnread(const QString& path)
{
    return !MaildirFiles::flagsOf(path).contains(u'S');
}

bool isAnswered(const QString& path)
{
    return MaildirFiles::flagsOf(path).contains(u'R');
}

/// The current path of a file that an email program may have renamed.
std::optional<QString> locate(const QString& path)
{
    // Lists the whole mailbox, but only if the old path is gone. An email that was moved to
    // another mailbox isn't found.
    return QFileInfo::exists(path) ? path : MaildirFiles(mailboxOf(path), false).find(MaildirFiles::idOf(path));
}

/// Updates `path` if the file has been renamed.
std::optional<MailFile> openRenamed(QString& path)
{
    if (std::optional<MailFile> file = MailFile::open(path))
        return file;
    // If no file with this id is left, `path` stays as it was, and the second attempt decides the
    // result.
    path = locate(path).value_or(path);
    return MailFile::open(path);
}

constexpr qint64 maxHeaderLength = 16 * 1024; // enough for nearly all emails

/// The headers of an email, each after a line break. Empty if the file can't be read.
///
/// There may be hundreds of thousands of emails. QFile would take as long as reading them, and the search in a
/// QByteArray is slower than that in a std::string.
std::string headersOf(const QByteArray& path)
{
    // Without O_NONBLOCK, opening a named pipe would wait for a writer.
    const int file = ::open(path.constData(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0)
        return {};
    char buffer[maxHeaderLength];
    // With a line break in front, the search for "\nReceived:" also finds the very first header.
    buffer[0] = '\n';
    const ssize_t length = ::read(file, buffer + 1, sizeof buffer - 1);
    ::close(file);
    const std::string_view beginning(buffer, length > 0 ? length + 1 : 0);
    // The headers end at the first empty line, with either kind of line break. If there is none,
    // both searches return npos, and everything that was read is kept.
    const size_t end = std::min(beginning.find("\n\n"), beginning.find("\n\r\n"));
    return std::string(beginning.substr(0, end));
}

/// Only the headers that `MailQuery::matches` needs. Parsing all of them takes several times as long.
QByteArray comparedHeaders(const std::string& headers)
{
    QByteArray compared;
    bool isCompared = false;
    for (size_t begin = 1; begin < headers.size();) {
        const size_t end = std::min(headers.find('\n', begin), headers.size());
        const QByteArrayView line(headers.data() + begin, end - begin);
        if (!line.startsWith(' ') && !line.startsWith('\t')) // otherwise, it continues the previous line
            isCompared = qstrnicmp(line.data(), "From:", 5) == 0 || qstrnicmp(line.data(), "Subject:", 8) == 0;
        // Continuation lines leave `isCompared` as it was, so a subject folded over several lines
        // is copied whole.
        if (isCompared)
            compared.append(line).append('\n');
        begin = end + 1;
    }
    return compared;
}

/// Whether the headers already show that the query doesn't want this email.
bool isRuledOut(const QByteArray& path, const MailQuery& query)
{
    const std::string headers = headersOf(path);
    // A full buffer means that the headers may be cut off, so a missing one proves nothing. False
    // only means undecided: `list` then opens the email and compares it again.
    if (headers.empty() || headers.size() == maxHeaderLength)
        return false;
    // Mail servers add their Received header at the top, so the first one is the latest. If none
    // is found, the date stays invalid and rules nothing out.
    const size_t trace = headers.find("\nReceived:");
    const QDateTime received =
        trace == std::string::npos ? QDateTime() : MailFile::receivedIn(QByteArrayView(headers).sliced(trace + 1));
    if (received.isValid() && query.since.isValid() && received.toSecsSinceEpoch() < query.since.toSecsSinceEpoch())
        return true;
    const QByteArray compared = comparedHeaders(headers);
    // Unencoded characters can only be decoded together with the text.
    if (std::ranges::any_of(compared, [](char byte) { return static_cast<unsigned char>(byte) > 0x7F; }))
        return false;
    const MailFile mail = MailFile::fromHeaders(compared);
    return !query.matches(mail.sender(), mail.subject());
}

void createMailbox(const QString& folder)
{
    // The mailbox itself comes first, because mkdir doesn't create parents. Folders that exist
    // already are left as they are.
    for (const QString& path : {folder, folder + u"/tmp"_s, folder + u"/new"_s, folder + u"/cur"_s}) {
        if (!QFileInfo(path).isDir() && !QDir().mkdir(path, ownerOnly | QFileDevice::ExeOwner))
            throw Error(qtTrId("mail.cannotMakeFolder").arg(path));
    }
}
} // namespace

void Mail::checkMailboxName(const QString& name)
{
    // One to ten parts of at most 100 characters, separated by slashes. No part may be empty or
    // start with a dot, so "../x" and "/x" are refused, while "Work/Invoices" passes. Unlike $, \z
    // doesn't tolerate a line break at the end.
    static const QRegularExpression path(uR"(\A[^./\p{Cc}][^/\p{Cc}]{0,99}(/[^./\p{Cc}][^/\p{Cc}]{0,99}){0,9}\z)"_s);
    if (!path.match(name).hasMatch())
        throw Error(qtTrId("mail.notAFolderName").arg(name));
}

Mailboxes::Mailbox Maildir::find(const QString& mailbox) const
{
    // This has to come before the check of the name, which would refuse an empty one.
    if (mailbox.isEmpty() || MailboxNames::isInbox(mailbox))
        return {m_inbox, u"Inbox"_s};
    Mail::checkMailboxName(mailbox);
    return Mailboxes(m_inbox).find(mailbox);
}

QList<MailMessage> Maildir::list(const MailQuery& query, std::stop_token stop) const
{
    const auto [folder, name, exists] = find(query.mailbox);
    // If the inbox itself isn't a Maildir, the name isn't the real problem. The constructor of
    // `MaildirFiles` then reports the unusable folder.
    if (!exists && isMaildir(m_inbox))
        throw Error(qtTrId("mail.noSuchMailbox").arg(query.mailbox));

    const qint64 since = query.since.isValid() ? query.since.toSecsSinceEpoch() : std::numeric_limits<qint64>::min();
    QList<MailMessage> messages;
    // An email could be found twice, because its file may be moved from new/ to cur/ in the meantime.
    QSet<QString> handledIds = query.skippedIds;
    std::optional<FileError> unreadable;
    MaildirFiles files(folder, query.isOnlyNew);
    const auto isUnwanted = [&](const MaildirFiles::File& file) {
        // Without any condition, reading the headers would be wasted time. Files delivered before
        // `since` must not be ruled out: returning one ends the loop below, while skipping it
        // would send `takeNewest` through the rest of the mailbox. After a stop request, no more
        // files are read, so the loop soon gets to throw.
        return (query.since.isValid() || !query.matchesAll()) && file.deliveryTime >= since && !stop.stop_requested() &&
               isRuledOut(files.bytePathOf(file), query);
    };
    while (messages.size() < query.limit) {
        if (stop.stop_requested())
            throw Error(qtTrId("mail.stopped"));
        const std::optional<MaildirFiles::File> next = files.takeNewest(isUnwanted);
        // Files come newest first, so all that follow are too old as well.
        if (!next || next->deliveryTime < since)
            break;
        QString path = files.pathOf(*next);
        const QString id = MaildirFiles::idOf(path);
        if (handledIds.contains(id) || MaildirFiles::flagsOf(path).contains(u'T')) // T: deleted
            continue;
        const QDateTime deliveryTime = QDateTime::fromSecsSinceEpoch(next->deliveryTime, Qt::UTC);
        std::optional<MailFile> file;
        try {
            file = openRenamed(path);
        } catch (const FileError& error) { // one unreadable file must not hide all other emails
            unreadable.emplace(error);
            // Without conditions, the email is listed with the error as its subject. Otherwise,
            // nobody can tell whether it matches, so the error is only kept for the end.
            if (query.matchesAll())
                messages.append(
                    {.id = id, .file = path, .subject = error.message().simplified(), .received = deliveryTime});
        }
        // There is no file if it disappeared after the folder was listed, or if reading it failed
        // above.
        if (!file || !query.matches(file->sender(), file->subject()))
            continue;
        // The date of delivery isn't reliable, because the first synchronization delivers years of emails at once.
        QDateTime received = file->received();
        if (!received.isValid())
            received = deliveryTime;
        // Unlike the delivery times, these dates aren't in order, so a later file may still be
        // recent enough.
        if (received.toSecsSinceEpoch() < since)
            continue;
        handledIds << id;
        // `openRenamed` may have changed `path`, so the flags are those of the current file name.
        messages.append({.id = id,
                         .file = path,
                         .sender = file->sender(),
                         .replyTo = file->replyTo(),
                         .deliveredTo = file->deliveredTo(),
                         .subject = file->subject(),
                         .received = received,
                         .text = query.textLength > 0 ? firstCharacters(file->text(), query.textLength) : QString(),
                         .isUnread = isUnread(path),
                         .isAnswered = isAnswered(path),
                         .thread = file->thread(),
                         .invitation = file->invitation(),
                         .isCancellation = file->isCancellation()});
    }
    if (messages.isEmpty() && unreadable) // the unreadable file may be the email that was searched for
        throw *unreadable;
    return messages;
}

bool Maildir::hasCorrespondent(const QString& address, const QDateTime& since, std::stop_token stop) const
{
    const qsizetype domain = address.lastIndexOf(u'@') + 1;
    // Headers contain international domains in their ASCII form, such as "xn--bcher-kva.example"
    // for "bücher.example". Only the part after the last @ is converted.
    const QString asciiAddress = address.first(domain) + QString::fromLatin1(QUrl::toAce(address.sliced(domain)));
    const QRegularExpression pattern(uR"((?<![\w.+-])%1(?![\w-]|\.\w))"_s.arg(QRegularExpression::escape(asciiAddress)),
                                     QRegularExpression::CaseInsensitiveOption);
    const std::optional<Mailboxes::Mailbox> sent = Mailboxes(m_inbox).sent();
    // The sent emails show whom the user has written to, even if no answer ever came.
    for (const QString& mailbox : sent ? QStringList{m_inbox, sent->path} : QStringList{m_inbox}) {
        MaildirFiles files(mailbox, false);
        for (auto next = files.takeNewest(); next && next->deliveryTime >= since.toSecsSinceEpoch();
             next = files.takeNewest()) {
            if (stop.stop_requested())
                throw Error(qtTrId("mail.stopped"));
            if (QString::fromLatin1(headersOf(files.bytePathOf(*next))).contains(pattern))
                return true;
        }
    }
    return false;
}

std::optional<MailMessage> Maildir::current(MailMessage message)
{
    // This also updates `message.file`, so the caller gets the current path back.
    const std::optional<MailFile> file = openRenamed(message.file);
    if (!file)
        return {};
    message.text = file->text();
    message.isUnread = isUnread(message.file);
    message.isAnswered = isAnswered(message.file);
    return message;
}

bool Maildir::move(const MailMessage& message, const QString& mailbox) const
{
    const QString folder = find(mailbox).path;
    const std::optional<QString> path = locate(message.file);
    // True if the email is already there, false if its file is gone.
    if (!path || mailboxOf(*path) == folder)
        return path.has_value();
    createMailbox(folder);

    // mbsync adds the email's number on the server to the file name. In any other mailbox, that number is wrong.
    static const QRegularExpression serverNumber(uR"(,U=\d+)"_s);
    const QString id = MaildirFiles::idOf(*path).remove(serverNumber);
    // The flags start where the full id ends, so this needs the length from before the server's
    // number was removed: "170.a,U=12:2,S" gives ":2,S".
    const QString flags = path->section(u'/', -1).sliced(message.id.size());
    const QString start = folder + u'/' + path->section(u'/', -2, -2) + u'/' + id;
    QString target = start + flags;
    // The number goes before the flags, as in "170.a_2:2,S", because it has to be part of the id.
    for (int copy = 2; QFileInfo::exists(target); ++copy)
        target = start + u'_' + QString::number(copy) + flags;
    moveFile(*path, target);
    return true;
}

void Maildir::storeSent(const QByteArray& mail) const
{
    const std::optional<Mailboxes::Mailbox> sent = Mailboxes(m_inbox).sent();
    if (!sent)
        return;
    // The name starts with the time in seconds, which `MaildirFiles` takes as the time of
    // delivery.
    const QString name = u"/%1.%2.quorin"_s.arg(QDateTime::currentSecsSinceEpoch()).arg(uuidText(QUuid::createUuid()));
    // Email programs don't look into tmp/, so they can't pick up a half-written file. The move
    // then makes the complete email visible, already marked as read.
    writeFile(sent->path + u"/tmp"_s + name, mail, ownerOnly);
    moveFile(sent->path + u"/tmp"_s + name, sent->path + u"/cur"_s + name + u":2,S"_s);
}

bool Maildir::mark(const MailMessage& message, Mail::Mark mark)
{
    const std::optional<QString> path = locate(message.file);
    if (!path)
        return false;
    QString flags = MaildirFiles::flagsOf(*path);
    if (const QChar letter = flagLetters[int(mark)]; !flags.contains(letter))
        flags += letter;
    // The Maildir format wants the flags in ASCII order. This also makes the comparison of the
    // paths below reliable.
    std::ranges::sort(flags);
    // Flags belong to files in cur/, so marking a new email as read turns "new/170.a" into
    // "cur/170.a:2,S".
    if (const QString target = mailboxOf(*path) + u"/cur/"_s + message.id + u":2,"_s + flags; target != *path)
        moveFile(*path, target);
    return true;
}
