#pragma once

#include "platform/Mail.h"

#include <QFileSystemWatcher>

/// Reads email from a Maildir that a tool such as mbsync fills or, if there's none, from the user's Thunderbird. Sends
/// it with `sendmail`, and opens drafts in the user's email program.
class LinuxMail : public Mail
{
public:
    /// If the folder is empty, the usual places are searched.
    explicit LinuxMail(const QString& folder);

    Task<MailSource> source() override;
    Task<QList<MailMessage>> list(MailQuery query, std::stop_token stop) override;
    Task<bool> hasCorrespondent(QString address, QDateTime since, std::stop_token stop) override;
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
