#pragma once

#include "base/Task.h"
#include "platform/MailMessage.h"

#include <limits>

/// Which emails to list. Empty members don't restrict anything.
struct MailQuery
{
    QString mailbox = {}; ///< if it's empty, the inbox is used
    QString sender = {};  ///< a name or an address, as for `MailAddress::isReferredToBy`
    QString subject = {}; ///< the complete subject
    QDateTime since = {};
    bool isOnlyNew = false;        ///< only those that no email program has picked up yet
    QSet<QString> skippedIds = {}; ///< the IDs of emails to leave out
    qsizetype limit = std::numeric_limits<qsizetype>::max();
    qsizetype textLength = 0; ///< how many characters of each text to read

    /// Whether emails match regardless of their sender and subject.
    bool matchesAll() const { return sender.isEmpty() && subject.isEmpty(); }
    bool matches(const MailAddress& mailSender, const QString& mailSubject) const
    {
        return (sender.isEmpty() || mailSender.isReferredToBy(sender)) &&
               (subject.isEmpty() || mailSubject == subject.simplified());
    }
};

/// Where emails come from, such as a folder or an email program.
struct MailSource
{
    QString name = {};                  ///< empty if there's only one possible source
    std::optional<QDateTime> asOf = {}; ///< when the source was last updated; newer emails are missing
    bool isReadOnly = false;            ///< `move` and `mark` throw an Error
};

/// The user's email. Reading doesn't change anything, and nothing is ever deleted for good. Throws an Error if
/// something fails.
class Mail : public QObject
{
    Q_OBJECT

public:
    enum class Mark { flagged, read, answered };

    /// The trash in the user's email programs, whatever they call it.
    static inline const QString trash = QStringLiteral("Trash");

    /// The email in this folder, which may start with "~/". If the folder's path is empty, searches the usual places on
    /// this system.
    static std::unique_ptr<Mail> inFolder(const QString& folder);

    /// Reads a list such as "Ann <a@example.com>, b@example.com". Throws if any part isn't an address. Whatever
    /// contains an "@" is normalized.
    static QList<MailAddress> parseAddresses(const QString& list);
    /// The reverse of `parseAddresses`.
    static QString listOf(const QList<MailAddress>& addresses);
    /// Like `MailAddress::normalized`, but throws if the text isn't an address.
    static QString normalAddress(const QString& address);
    /// Throws if a mailbox can't have this name. "Archive" and "Invoices/2026" are fine.
    static void checkMailboxName(const QString& name);

    /// If there's no source, throws an Error that tells the user what is missing.
    virtual Task<MailSource> source() = 0;
    /// Lists the newest emails first.
    virtual Task<QList<MailMessage>> list(MailQuery query, std::stop_token stop) = 0;
    /// Whether the user has received an email from this address, or sent one to it, since then.
    virtual Task<bool> hasCorrespondent(QString address, QDateTime since, std::stop_token stop) = 0;
    /// The current version of an email that was listed earlier, with its full text. Returns nothing if it's no longer
    /// in its mailbox.
    virtual Task<std::optional<MailMessage>> current(MailMessage message) = 0;

    /// `move` and `mark` return false if the email is no longer in its mailbox. A missing mailbox is created, unless it
    /// would be inside another one.
    virtual Task<bool> move(MailMessage message, QString mailbox) = 0;
    virtual Task<bool> mark(MailMessage message, Mark mark) = 0;

    /// The full path of the mailbox with this name in the user's email programs, even if it doesn't exist yet. If the
    /// name matches several mailboxes, throws an Error that lists them.
    virtual Task<QString> nameOf(QString mailbox) = 0;

    /// Whether this computer is set up to send this email.
    virtual Task<bool> canSend(OutgoingMail mail, std::stop_token stop) = 0;
    /// Returns when the mail system has accepted the email.
    virtual Task<> send(OutgoingMail mail, std::stop_token stop) = 0;
    /// Opens the email in the user's email program, so that they can send it.
    virtual Task<> draft(OutgoingMail mail, std::stop_token stop) = 0;

    /// Starts sending `newMailChanged`. Does nothing as long as there's no inbox, and can be called again.
    virtual void watch() = 0;

Q_SIGNALS:
    void newMailChanged();
};
