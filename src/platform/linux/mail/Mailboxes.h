#pragma once

#include <QList>
#include <QString>

/// The folders of a mail account on this disk, in the form in which the tool that fills them lays them out. What lies
/// there in another form reaches no server.
class Mailboxes
{
public:
    struct Mailbox
    {
        QString path;
        QString name; ///< as mail programs show it, such as "[Gmail]/Trash"
        bool exists = true;
    };

    explicit Mailboxes(const QString& inbox);

    /// The one of this name in any letter case, or where it would be made. The end of its path will do where no other
    /// mailbox has it; throws an Error that names them where several have. "Trash" is the one into which the user's
    /// mail programs delete, whatever its name.
    Mailbox find(const QString& name) const;
    /// The one into which the user's mail programs put what they send.
    std::optional<Mailbox> sent() const;

private:
    enum class Form { beside, inside, dotted };

    std::optional<Mailbox> trash() const;

    const QString m_inbox;
    QList<Mailbox> m_all;
    Form m_form = Form::dotted;
};
