#pragma once

#include "actions/mail/MailRule.h"
#include "platform/Mail.h"

/// The rules for new emails. The rules are in a file that users may edit.
class MailRules : public QObject
{
public:
    MailRules(const QString& path, std::shared_ptr<Mail> mail) : m_path(path), m_mail(std::move(mail)) {}

    /// From now on, applies the rules to new emails, including those that have already arrived, as long as this object
    /// exists.
    void enforce();

    /// Adds a rule after all others. Throws an Error if the file can't be read or written, and doesn't change it.
    void add(const MailRule& rule);
    const QString& path() const { return m_path; }

private:
    QJsonArray storedRules() const;
    QList<MailRule> validRules() const;
    void applySoon();
    Task<> apply();

    const QString m_path;
    const std::shared_ptr<Mail> m_mail;
    QTimer m_applyTimer;
    bool m_isEnforced = false;
    bool m_isApplying = false;
    QList<MailRule> m_appliedRules;
    QSet<QString> m_handledMails; ///< emails that `m_appliedRules` has already been applied to
};
