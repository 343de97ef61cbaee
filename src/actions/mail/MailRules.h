#pragma once

#include "actions/mail/MailRule.h"
#include "platform/Mail.h"

/// The rules in a file that people may edit, and their work on new mail.
class MailRules : public QObject
{
public:
    MailRules(const QString& path, std::shared_ptr<Mail> mail) : m_path(path), m_mail(std::move(mail)) {}

    /// From now on they are applied to the new mail that waits or arrives, for as long as this object lives.
    void enforce();

    /// It comes before all others. Throws an Error, and leaves the file as it is, when that can't be read or written.
    void add(const MailRule& rule);
    const QString& path() const { return m_path; }

private:
    QJsonArray stored() const;
    QList<MailRule> usable() const;
    void schedule();
    Task<> apply();

    const QString m_path;
    const std::shared_ptr<Mail> m_mail;
    QTimer m_next;
    bool m_isEnforced = false;
    bool m_isApplying = false;
    QList<MailRule> m_applied;
    QSet<QString> m_judged; ///< the mails that `m_applied` has been tried on
};
