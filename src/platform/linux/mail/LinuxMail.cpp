#include "platform/linux/mail/LinuxMail.h"

#include "base/Files.h"
#include "platform/linux/mail/MailProgram.h"
#include "platform/linux/mail/Sendmail.h"

#include <QDir>

using namespace Qt::StringLiterals;

std::unique_ptr<Mail> Mail::inFolder(const QString& folder)
{
    const QString named = folder.isEmpty() ? qEnvironmentVariable("MAILDIR") : folder;
    return std::make_unique<LinuxMail>(withHomeExpanded(named.isEmpty() ? u"~/Maildir"_s : named));
}

LinuxMail::LinuxMail(const QString& folder) : m_maildir(QDir::cleanPath(QDir::home().absoluteFilePath(folder)))
{
    connect(&m_watcher, &QFileSystemWatcher::directoryChanged, this, &Mail::newMailChanged);
}

Task<QList<MailMessage>> LinuxMail::list(MailQuery query, std::stop_token stop)
{
    return onWorker(std::bind_front(&Maildir::list, m_maildir, query, stop));
}

Task<std::optional<MailMessage>> LinuxMail::current(MailMessage message)
{
    return onWorker(std::bind_front(&Maildir::current, m_maildir, message));
}

Task<bool> LinuxMail::move(MailMessage message, QString mailbox)
{
    return onWorker(std::bind_front(&Maildir::move, m_maildir, message, mailbox));
}

Task<bool> LinuxMail::mark(MailMessage message, Mark mark)
{
    return onWorker(std::bind_front(&Maildir::mark, m_maildir, message, mark));
}

Task<QString> LinuxMail::nameOf(QString mailbox)
{
    return onWorker(std::bind_front(&Maildir::nameOf, m_maildir, mailbox));
}

Task<> LinuxMail::send(OutgoingMail mail, std::stop_token stop)
{
    return sendBySendmail(mail, 60s, stop);
}

Task<> LinuxMail::draft(OutgoingMail mail, std::stop_token stop)
{
    return openInMailProgram(mail, stop);
}

void LinuxMail::watch()
{
    if (const QString folder = m_maildir.inbox() + u"/new"_s;
        m_watcher.directories().isEmpty() && QDir(folder).exists())
        m_watcher.addPath(folder);
}
