#pragma once

#include "platform/linux/mail/GMime.h"

/// An email on disk. Returns empty values for damaged parts.
class MailFile
{
public:
    /// Returns nothing if the file is gone. Throws an Error if it can't be opened. For an mbox, pass the position of
    /// the email's "From " line.
    static std::optional<MailFile> open(const QString& path, std::optional<qint64> mboxOffset = {});
    /// An email with only these headers.
    static MailFile fromHeaders(const QByteArray& headers);

    MailAddress sender() const;
    QList<MailAddress> replyTo() const;
    /// The normalized address that the last server delivered the email to. Empty if the email isn't addressed to it.
    QString deliveredTo() const;
    QString subject() const;
    /// When the last server received the email. Invalid if that isn't recorded.
    QDateTime received() const { return receivedIn(header("Received")); }
    /// The date in the value of a "Received" header, which may be followed by other headers.
    static QDateTime receivedIn(QByteArrayView trace);
    QStringList thread() const;
    /// Takes an id as Thunderbird stores it: without the outer brackets.
    bool hasId(QByteArrayView messageId) const;
    /// Whether Thunderbird has marked the email as deleted in an mbox.
    bool isExpunged() const;
    /// The text without attachments.
    QString text() const;
    /// The iCalendar part of an invitation or a cancellation. Empty for answers to invitations.
    QByteArray invitation() const;
    bool isCancellation() const { return invitationMethod() == "CANCEL"; }

private:
    const char* header(const char* name) const;
    QByteArray invitationMethod() const;

    Mime::Owned<GMimeMessage> m_message; ///< null if the file isn't an email
};
