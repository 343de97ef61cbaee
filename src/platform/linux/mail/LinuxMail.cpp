#include "platform/linux/mail/LinuxMail.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "platform/linux/mail/MailProgram.h"
#include "platform/linux/mail/Sendmail.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// Where tools usually put the inbox. Which of several accounts is meant only the user knows.
QString usualInbox()
{
    const QString single = QDir::home().filePath(u"Maildir"_s);
    if (QDir(single + u"/cur"_s).exists())
        return single;
    const QDir mail(QDir::home().filePath(u"Mail"_s));
    QStringList folders{mail.path()};
    for (const QString& account : mail.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        folders << mail.filePath(account);
    QStringList found;
    for (const QString& folder : folders) {
        if (const QString inbox = folder + u"/INBOX"_s; QDir(inbox + u"/cur"_s).exists())
            found << inbox;
    }
    if (found.size() > 1)
        throw Error(qtTrId("mail.severalInboxes").arg(found.join(u", "), AppPaths::settingsFile()));
    return found.value(0, single);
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

Maildir LinuxMail::maildir() const
{
    const QString folder = m_folder.isEmpty() ? usualInbox() : withHomeExpanded(m_folder);
    return Maildir(QDir::cleanPath(QDir::home().absoluteFilePath(folder)));
}

Task<QList<MailMessage>> LinuxMail::list(MailQuery query, std::stop_token stop)
{
    return onWorker(std::bind_front(&Maildir::list, maildir(), query, stop));
}

Task<std::optional<MailMessage>> LinuxMail::current(MailMessage message)
{
    return onWorker(std::bind_front(&Maildir::current, maildir(), message));
}

Task<bool> LinuxMail::move(MailMessage message, QString mailbox)
{
    return onWorker(std::bind_front(&Maildir::move, maildir(), message, mailbox));
}

Task<bool> LinuxMail::mark(MailMessage message, Mark mark)
{
    return onWorker(std::bind_front(&Maildir::mark, maildir(), message, mark));
}

Task<QString> LinuxMail::nameOf(QString mailbox)
{
    return onWorker(std::bind_front(&Maildir::nameOf, maildir(), mailbox));
}

Task<> LinuxMail::send(OutgoingMail mail, std::stop_token stop)
{
    const QByteArray sent = co_await sendBySendmail(mail, 60s, stop);
    try {
        co_await onWorker(std::bind_front(&Maildir::keepSent, maildir(), sent));
    } catch (const Error&) { // told of a failure, the user would send it again
        logLine(u"A mail was sent, but no copy of it could be kept"_s);
    }
}

Task<> LinuxMail::draft(OutgoingMail mail, std::stop_token stop)
{
    return openInMailProgram(mail, stop);
}

void LinuxMail::watch()
{
    if (const QString folder = maildir().inbox() + u"/new"_s;
        m_watcher.directories().isEmpty() && QDir(folder).exists())
        m_watcher.addPath(folder);
}
