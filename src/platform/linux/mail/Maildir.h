#pragma once

#include "platform/linux/mail/Mailboxes.h"
#include "platform/Mail.h"

/// The blocking part of `Mail`: an inbox in the Maildir format, and the mailboxes that belong to it.
class Maildir
{
public:
    explicit Maildir(const QString& inbox) : m_inbox(inbox) {}

    const QString& inbox() const { return m_inbox; }

    QList<MailMessage> list(const MailQuery& query, std::stop_token stop) const;
    bool hasCorrespondent(const QString& address, const QDateTime& since, std::stop_token stop) const;
    /// Like `Mail::current`.
    static std::optional<MailMessage> current(MailMessage message);
    static bool mark(const MailMessage& message, Mail::Mark mark);
    bool move(const MailMessage& message, const QString& mailbox) const;
    /// Stores a copy of a sent email. Does nothing if the user's email programs don't store sent emails.
    void storeSent(const QByteArray& mail) const;
    QString nameOf(const QString& mailbox) const { return find(mailbox).name; }

private:
    Mailboxes::Mailbox find(const QString& mailbox) const;

    QString m_inbox;
};
