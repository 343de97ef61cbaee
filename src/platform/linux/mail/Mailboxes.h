#pragma once

#include <QList>
#include <QString>

/// The folders of an email account on this disk. They're next to the inbox if that's called "INBOX," and otherwise
/// inside it, with a dot before their names.
class Mailboxes
{
public:
    struct Mailbox
    {
        QString path;
        QString name; ///< as email programs show it, such as "[Gmail]/Trash"
        bool exists = true;
    };

    explicit Mailboxes(const QString& inbox);

    /// The mailbox with this name, or where it would be created. Ignores case. The last part of the path is enough if
    /// no other mailbox ends with it; if several do, throws an Error that lists them. "Trash" is where the user's email
    /// programs move deleted emails, whatever its name is.
    Mailbox find(const QString& name) const;
    /// Where the user's email programs store sent emails.
    std::optional<Mailbox> sent() const;

private:
    std::optional<Mailbox> trash() const;

    QList<Mailbox> m_mailboxes;
    QString m_newMailbox; ///< what comes before the name in a new mailbox's path
};
