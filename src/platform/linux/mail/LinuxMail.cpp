/*
 * Reads emails from a Maildir or from Thunderbird, and decides between them when a request runs. A
 * folder that is set means a Maildir. Without one, the usual places are searched, and
 * isThunderbirdUsed compares how recent the emails are. Only emails in a Maildir can be moved or
 * marked. File access in the asynchronous methods happens on workers, which get copies of what
 * they need instead of `this`. Emails are sent by sendmail, while drafts open in Thunderbird or
 * another mail program.
 */
#include "platform/linux/mail/LinuxMail.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "platform/linux/mail/Maildir.h"
#include "platform/linux/mail/MaildirFiles.h"
#include "platform/linux/mail/MailProgram.h"
#include "platform/linux/mail/Sendmail.h"
#include "platform/linux/mail/ThunderbirdMail.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// The inbox in this folder or, if the path is empty, those in the usual places. Searches each time, because the first
/// email may arrive after Quorin has started.
QStringList inboxesIn(const QString& folder)
{
    const QDir home = QDir::home();
    // A relative path starts at the home folder. Whether it leads to a Maildir isn't checked here.
    if (!folder.isEmpty())
        return {QDir::cleanPath(home.absoluteFilePath(expandHome(folder)))};
    // If this is a Maildir, the accounts in the Mail folder aren't searched.
    if (const QString single = home.filePath(u"Maildir"_s); isMaildir(single))
        return {single};
    const QDir mail(home.filePath(u"Mail"_s));
    // Collects candidates such as Mail/INBOX and Mail/work/INBOX. Those that aren't Maildirs are
    // removed below, so the list may end up empty.
    QStringList inboxes{mail.filePath(u"INBOX"_s)};
    for (const QString& account : mail.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        inboxes << mail.filePath(account + u"/INBOX"_s);
    inboxes.removeIf([](const QString& inbox) { return !isMaildir(inbox); });
    return inboxes;
}

/// Throws an Error if there are several accounts, because only the user knows which one is meant.
Maildir maildirIn(const QString& folder)
{
    const QStringList inboxes = inboxesIn(folder);
    if (inboxes.size() > 1)
        throw Error(qtTrId("mail.severalInboxes").arg(inboxes.join(u", "), AppPaths::settingsFile()));
    if (inboxes.isEmpty())
        throw Error(qtTrId("mail.none"));
    return Maildir(inboxes.first());
}

/// The user's Thunderbird profile, unless a folder is set.
std::optional<ThunderbirdProfile> thunderbirdProfileFor(const QString& folder)
{
    return folder.isEmpty() ? ThunderbirdProfile::inUse() : std::nullopt;
}

/// Whether to read emails from Thunderbird instead of a Maildir. If the Maildir's newest email is weeks older than
/// Thunderbird's, the user has only tried the Maildir out.
bool isThunderbirdUsed(const std::optional<ThunderbirdProfile>& thunderbird)
{
    if (!thunderbird)
        return false;
    // If Thunderbird's last delivery was at noon on the 29th, an inbox counts if its newest email
    // arrived at noon on the 15th or later. One such inbox is enough to prefer the Maildir. If
    // there is none, or no inbox at all, Thunderbird is used.
    const qint64 weeksEarlier = thunderbird->lastDelivery().addDays(-14).toSecsSinceEpoch();
    // Searching the usual places is right here, because there is only a profile if no folder is
    // set.
    return std::ranges::none_of(inboxesIn({}), [weeksEarlier](const QString& inbox) {
        const auto newest = MaildirFiles(inbox, false).takeNewest();
        return newest && newest->deliveryTime >= weeksEarlier;
    });
}

// Call this before changing an email, because those from Thunderbird can only be read.
void throwReadOnly(const MailMessage& message)
{
    if (ThunderbirdMail::contains(message))
        throw Error(qtTrId("mail.onlyRead"));
}
} // namespace

std::unique_ptr<Mail> Mail::inFolder(const QString& folder)
{
    // The folder from the settings takes precedence over the environment variable. If both are
    // empty, the source is searched for.
    return std::make_unique<LinuxMail>(folder.isEmpty() ? qEnvironmentVariable("MAILDIR") : folder);
}

LinuxMail::LinuxMail(const QString& folder) : m_folder(folder)
{
    connect(&m_watcher, &QFileSystemWatcher::directoryChanged, this, &Mail::newMailChanged);
}

Task<MailSource> LinuxMail::source()
{
    return onWorker([folder = m_folder] {
        const std::optional<ThunderbirdProfile> thunderbird = thunderbirdProfileFor(folder);
        // False without a profile, so `thunderbird` can be dereferenced in this branch.
        if (isThunderbirdUsed(thunderbird))
            return MailSource{u"Thunderbird"_s, thunderbird->closedSince(), true};
        const QString inbox = maildirIn(folder).inbox();
        MaildirFiles(inbox, true); // throws if it isn't a mailbox
        // Names the inbox only if there is a Thunderbird profile too, and so another possible
        // source.
        return MailSource{.name = thunderbird ? inbox : QString()};
    });
}

Task<QList<MailMessage>> LinuxMail::list(MailQuery query, std::stop_token stop)
{
    return onWorker([folder = m_folder, query, stop] {
        const std::optional<ThunderbirdProfile> thunderbird = thunderbirdProfileFor(folder);
        return isThunderbirdUsed(thunderbird) ? ThunderbirdMail::list(*thunderbird, query, stop)
                                              : maildirIn(folder).list(query, stop);
    });
}

Task<bool> LinuxMail::hasCorrespondent(QString address, QDateTime since, std::stop_token stop)
{
    return onWorker([folder = m_folder, address, since, stop] {
        const std::optional<ThunderbirdProfile> thunderbird = thunderbirdProfileFor(folder);
        // One email is enough to know the answer, hence the limit.
        return isThunderbirdUsed(thunderbird)
                   ? !ThunderbirdMail::list(*thunderbird, {.sender = address, .since = since, .limit = 1}, stop)
                          .isEmpty()
                   : maildirIn(folder).hasCorrespondent(address, since, stop);
    });
}

Task<std::optional<MailMessage>> LinuxMail::current(MailMessage message)
{
    return onWorker([message] {
        // Depends on where this email came from and not on the source in use, which may have
        // changed since it was listed.
        return ThunderbirdMail::contains(message) ? ThunderbirdMail::current(message) : Maildir::current(message);
    });
}

Task<bool> LinuxMail::move(MailMessage message, QString mailbox)
{
    return onWorker([folder = m_folder, message, mailbox] {
        // Comes first, so that an email from Thunderbird gives this error and not one about
        // missing or multiple inboxes.
        throwReadOnly(message);
        return maildirIn(folder).move(message, mailbox);
    });
}

Task<bool> LinuxMail::mark(MailMessage message, Mark mark)
{
    return onWorker([message, mark] {
        throwReadOnly(message);
        return Maildir::mark(message, mark);
    });
}

Task<QString> LinuxMail::nameOf(QString mailbox)
{
    return onWorker([folder = m_folder, mailbox] { return maildirIn(folder).nameOf(mailbox); });
}

Task<bool> LinuxMail::canSend(OutgoingMail mail, std::stop_token stop)
{
    return canUseSendmail(mail, stop);
}

Task<> LinuxMail::send(OutgoingMail mail, std::stop_token stop)
{
    const QString folder = m_folder; // this object may be gone after the `co_await`
    const QByteArray sent = co_await sendBySendmail(mail, 60s, stop);
    try {
        // Stores no copy if Thunderbird is in use. Otherwise, maildirIn may throw even though the
        // email was sent, for example if there are several inboxes.
        co_await onWorker([folder, sent] {
            if (!isThunderbirdUsed(thunderbirdProfileFor(folder)))
                maildirIn(folder).storeSent(sent);
        });
    } catch (const Error&) { // don't fail now, or the user would send the email again
        logLine(u"Sent an email, but couldn't save a copy"_s);
    }
}

Task<> LinuxMail::draft(OutgoingMail mail, std::stop_token stop)
{
    // The folder is copied before the coroutine is suspended, and no member is used afterwards.
    const auto thunderbird = co_await onWorker([folder = m_folder] {
        const std::optional<ThunderbirdProfile> profile = thunderbirdProfileFor(folder);
        return isThunderbirdUsed(profile) ? profile : std::nullopt;
    });
    // Falls back to the general way if Thunderbird isn't in use or couldn't open the draft.
    if (!thunderbird || !co_await openInThunderbird(mail, *thunderbird, stop))
        co_await openInMailProgram(mail, stop);
}

// May be called repeatedly. It does nothing once a folder is watched, and a later call can succeed
// if the inbox has only appeared in the meantime.
void LinuxMail::watch()
{
    const QStringList inboxes = inboxesIn(m_folder);
    // A Maildir receives its emails in "new". value(0) is an empty string if there is no inbox,
    // and the check of the size then prevents watching a wrong folder. With several inboxes, none
    // is watched.
    if (const QString folder = inboxes.value(0) + u"/new"_s;
        inboxes.size() == 1 && m_watcher.directories().isEmpty() && QDir(folder).exists())
        m_watcher.addPath(folder);
}
