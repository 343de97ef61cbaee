#include "platform/linux/mail/LinuxMail.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "platform/linux/mail/Maildir.h"
#include "platform/linux/mail/MaildirFiles.h"
#include "platform/linux/mail/MailProgram.h"
#include "platform/linux/mail/Sendmail.h"
#include "platform/linux/mail/Thunderbird.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// Those that the folder names, else those where tools usually put them. They are looked for each time: the first mail
/// may come after the program has started.
QStringList inboxesIn(const QString& folder)
{
    const QDir home = QDir::home();
    if (!folder.isEmpty())
        return {QDir::cleanPath(home.absoluteFilePath(withHomeExpanded(folder)))};
    if (const QString single = home.filePath(u"Maildir"_s); QDir(single + u"/cur"_s).exists())
        return {single};
    const QDir mail(home.filePath(u"Mail"_s));
    QStringList folders{mail.path()};
    for (const QString& account : mail.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        folders << mail.filePath(account);
    QStringList found;
    for (const QString& each : folders) {
        if (const QString inbox = each + u"/INBOX"_s; QDir(inbox + u"/cur"_s).exists())
            found << inbox;
    }
    return found;
}

/// Which of several accounts is meant only the user knows.
Maildir maildirIn(const QString& folder)
{
    const QStringList inboxes = inboxesIn(folder);
    if (inboxes.size() > 1)
        throw Error(qtTrId("mail.severalInboxes").arg(inboxes.join(u", "), AppPaths::settingsFile()));
    if (inboxes.isEmpty())
        throw Error(qtTrId("mail.none"));
    return Maildir(inboxes.first());
}

/// Nothing while a Maildir is in use. One whose mails end weeks before Thunderbird's was only tried once.
std::optional<Thunderbird> thunderbirdInsteadOf(const QString& folder)
{
    const std::optional<ThunderbirdProfile> profile = folder.isEmpty() ? ThunderbirdProfile::inUse() : std::nullopt;
    if (!profile)
        return {};
    const Thunderbird thunderbird(*profile);
    const QDateTime weeksAgo = thunderbird.lastDelivery().addDays(-14);
    const auto isInUse = [&](const QString& inbox) {
        const auto newest = MaildirFiles(inbox, false).takeNewest();
        return newest && newest->delivered >= weeksAgo.toSecsSinceEpoch();
    };
    return std::ranges::any_of(inboxesIn({}), isInUse) ? std::nullopt : std::optional(thunderbird);
}

Maildir changeableIn(const QString& folder)
{
    if (thunderbirdInsteadOf(folder))
        throw Error(qtTrId("mail.onlyRead"));
    return maildirIn(folder);
}
} // namespace

std::unique_ptr<Mail> Mail::inFolder(const QString& folder)
{
    return std::make_unique<LinuxMail>(folder.isEmpty() ? qEnvironmentVariable("MAILDIR") : folder);
}

LinuxMail::LinuxMail(const QString& folder) : m_folder(folder)
{
    connect(&m_watcher, &QFileSystemWatcher::directoryChanged, this, &Mail::newMailChanged);
}

Task<MailSource> LinuxMail::source()
{
    return onWorker([folder = m_folder] {
        if (const std::optional<Thunderbird> thunderbird = thunderbirdInsteadOf(folder))
            return thunderbird->source();
        const QString inbox = maildirIn(folder).inbox();
        MaildirFiles(inbox, true); // throws unless it is one
        const bool mayBeAnother = folder.isEmpty() && ThunderbirdProfile::inUse();
        return MailSource{.name = mayBeAnother ? inbox : QString()};
    });
}

Task<QList<MailMessage>> LinuxMail::list(MailQuery query, std::stop_token stop)
{
    return onWorker([folder = m_folder, query, stop] {
        const std::optional<Thunderbird> thunderbird = thunderbirdInsteadOf(folder);
        return thunderbird ? thunderbird->list(query, stop) : maildirIn(folder).list(query, stop);
    });
}

Task<std::optional<MailMessage>> LinuxMail::current(MailMessage message)
{
    return onWorker([folder = m_folder, message] {
        const std::optional<Thunderbird> thunderbird = thunderbirdInsteadOf(folder);
        return thunderbird ? thunderbird->current(message) : maildirIn(folder).current(message);
    });
}

Task<bool> LinuxMail::move(MailMessage message, QString mailbox)
{
    return onWorker([folder = m_folder, message, mailbox] { return changeableIn(folder).move(message, mailbox); });
}

Task<bool> LinuxMail::mark(MailMessage message, Mark mark)
{
    return onWorker([folder = m_folder, message, mark] { return changeableIn(folder).mark(message, mark); });
}

Task<QString> LinuxMail::nameOf(QString mailbox)
{
    return onWorker([folder = m_folder, mailbox] { return changeableIn(folder).nameOf(mailbox); });
}

Task<bool> LinuxMail::canSend(OutgoingMail mail, std::stop_token stop)
{
    return canSendBySendmail(mail, stop);
}

Task<> LinuxMail::send(OutgoingMail mail, std::stop_token stop)
{
    const QByteArray sent = co_await sendBySendmail(mail, 60s, stop);
    try {
        co_await onWorker([folder = m_folder, sent] { changeableIn(folder).keepSent(sent); });
    } catch (const Error&) { // told of a failure, the user would send it again
        logLine(u"A mail was sent, but no copy of it could be kept"_s);
    }
}

Task<> LinuxMail::draft(OutgoingMail mail, std::stop_token stop)
{
    const auto thunderbird = co_await onWorker([folder = m_folder] { return thunderbirdInsteadOf(folder); });
    if (!thunderbird || !co_await openInThunderbird(mail, thunderbird->profile(), stop))
        co_await openInMailProgram(mail, stop);
}

void LinuxMail::watch()
{
    const QStringList inboxes = inboxesIn(m_folder);
    if (const QString folder = inboxes.value(0) + u"/new"_s;
        inboxes.size() == 1 && m_watcher.directories().isEmpty() && QDir(folder).exists())
        m_watcher.addPath(folder);
}
