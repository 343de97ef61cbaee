#pragma once

#include "base/Task.h"
#include "platform/MailMessage.h"

#include <limits>

/// Which mails are wanted. What is left empty excludes none.
struct MailQuery
{
    QString mailbox = {}; ///< empty: the inbox
    QString sender = {};  ///< as in `MailAddress::isMeantBy`
    QString subject = {}; ///< the whole of it
    QDateTime since = {};
    bool isOnlyNew = false;     ///< only what no mail program has taken in yet
    QSet<QString> skipped = {}; ///< by id
    qsizetype limit = std::numeric_limits<qsizetype>::max();
    qsizetype textLength = 0; ///< so many characters of each text are read

    bool isForAll() const { return sender.isEmpty() && subject.isEmpty(); }
    bool isFor(const MailAddress& from, const QString& about) const
    {
        return (sender.isEmpty() || from.isMeantBy(sender)) && (subject.isEmpty() || about == subject.simplified());
    }
};

/// Where the mails that are read come from.
struct MailSource
{
    QString name = {};                  ///< empty where they could come from nowhere else
    std::optional<QDateTime> asOf = {}; ///< no newer mail is there yet
    bool isOnlyRead = false;            ///< `move` and `mark` throw
};

/// The user's mail. Reading changes nothing, and nothing is ever erased. What fails throws an Error.
class Mail : public QObject
{
    Q_OBJECT

public:
    enum class Mark { flagged, read, answered };

    /// The trash that the user's mail programs show, whatever its name.
    static inline const QString trash = QStringLiteral("Trash");

    /// The mail in this folder, which may begin with "~/". Empty: the place that is usual on this system.
    static std::unique_ptr<Mail> inFolder(const QString& folder);

    /// Everybody in a list such as "Ann <a@example.com>, b@example.com"; throws when a part of it is no address. What
    /// holds an "@" gets its normal form.
    static QList<MailAddress> parseAddresses(const QString& list);
    /// The list from which `parseAddresses` would read these.
    static QString listOf(const QList<MailAddress>& addresses);
    /// `MailAddress::normalized`; throws when there is none.
    static QString normalAddress(const QString& address);
    /// Throws unless a mailbox can be called so, such as "Archive" or "Invoices/2026".
    static void checkMailboxName(const QString& name);

    /// Throws an Error that tells the user what is missing when there is none.
    virtual Task<MailSource> source() = 0;
    /// The newest delivery first.
    virtual Task<QList<MailMessage>> list(MailQuery query, std::stop_token stop) = 0;
    /// A mail that was listed earlier, as it is now and with its whole text; nothing when it has left its mailbox.
    virtual Task<std::optional<MailMessage>> current(MailMessage message) = 0;

    /// `move` and `mark` answer false when the mail has left its mailbox. A mailbox that doesn't exist is made, unless
    /// it would lie in another.
    virtual Task<bool> move(MailMessage message, QString mailbox) = 0;
    virtual Task<bool> mark(MailMessage message, Mark mark) = 0;

    /// The whole path under which the user's mail programs show that mailbox, or would if it existed. Throws an Error
    /// that names them when several are meant.
    virtual Task<QString> nameOf(QString mailbox) = 0;

    /// Whether something is set up that takes this mail to other computers.
    virtual Task<bool> canSend(OutgoingMail mail, std::stop_token stop) = 0;
    /// Ends when the mail system has accepted it.
    virtual Task<> send(OutgoingMail mail, std::stop_token stop) = 0;
    /// Opens it in the user's mail program, for them to send it.
    virtual Task<> draft(OutgoingMail mail, std::stop_token stop) = 0;

    /// Starts `newMailChanged`. Without effect while the inbox doesn't exist, and harmless to repeat.
    virtual void watch() = 0;

Q_SIGNALS:
    void newMailChanged();
};
