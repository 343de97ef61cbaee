#pragma once

#include <QList>
#include <QString>

/// The folders of an email account on this disk, in the layout of the tool that synchronizes them. Folders with a
/// different layout wouldn't be synchronized.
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
    enum class Layout {
        siblings, ///< mailboxes are next to the inbox
        inside,   ///< mailboxes are in the inbox's folder
        dotted,   ///< the same, but their names start with a dot: ".Invoices.2026"
    };

    std::optional<Mailbox> trash() const;

    const QString m_inbox;
    QList<Mailbox> m_mailboxes;
    Layout m_layout = Layout::dotted;
};
