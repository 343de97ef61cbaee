#pragma once

#include "platform/Mail.h"

#include <QFileSystemWatcher>

/// Mail in a Maildir that a tool such as mbsync fills, or else in the user's Thunderbird. `sendmail` sends, and drafts
/// open in the user's mail program.
class LinuxMail : public Mail
{
public:
    /// An empty folder stands for the usual places.
    explicit LinuxMail(const QString& folder);

    Task<MailSource> source() override;
    Task<QList<MailMessage>> list(MailQuery query, std::stop_token stop) override;
    Task<std::optional<MailMessage>> current(MailMessage message) override;
    Task<bool> move(MailMessage message, QString mailbox) override;
    Task<bool> mark(MailMessage message, Mark mark) override;
    Task<QString> nameOf(QString mailbox) override;
    Task<bool> canSend(OutgoingMail mail, std::stop_token stop) override;
    Task<> send(OutgoingMail mail, std::stop_token stop) override;
    Task<> draft(OutgoingMail mail, std::stop_token stop) override;
    void watch() override;

private:
    const QString m_folder;
    QFileSystemWatcher m_watcher;
};
