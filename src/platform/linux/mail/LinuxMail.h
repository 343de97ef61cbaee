#pragma once

#include "platform/linux/mail/Maildir.h"

#include <QFileSystemWatcher>

/// Mail in a Maildir that a tool such as mbsync fills, sent by `sendmail`, drafted by a mailto address.
class LinuxMail : public Mail
{
public:
    /// An empty folder stands for the usual places.
    explicit LinuxMail(const QString& folder);

    Task<QList<MailMessage>> list(MailQuery query, std::stop_token stop) override;
    Task<std::optional<MailMessage>> current(MailMessage message) override;
    Task<bool> move(MailMessage message, QString mailbox) override;
    Task<bool> mark(MailMessage message, Mark mark) override;
    Task<QString> nameOf(QString mailbox) override;
    Task<> send(OutgoingMail mail, std::stop_token stop) override;
    Task<> draft(OutgoingMail mail, std::stop_token stop) override;
    void watch() override;

private:
    /// Looked for each time without a folder: the first mail may come after the program has started.
    Maildir maildir() const;

    const QString m_folder;
    QFileSystemWatcher m_watcher;
};
