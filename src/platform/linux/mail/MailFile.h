#pragma once

#include "platform/linux/mail/GMime.h"

/// One mail on disk. What is broken in it reads as empty.
class MailFile
{
public:
    /// Nothing when the file is gone; throws an Error when it can't be opened. Of an mbox the mail whose "From " line
    /// stands at this place.
    static std::optional<MailFile> open(const QString& path, std::optional<qint64> placeInMbox = {});
    /// One of which only these headers are known.
    static MailFile ofHeaders(const QByteArray& headers);

    MailAddress sender() const;
    QList<MailAddress> replyTo() const;
    /// The address that the last server delivered it to, in its normal form; empty unless the mail is addressed to it.
    QString deliveredTo() const;
    QString subject() const;
    /// When the last server took it; invalid when none has said so.
    QDateTime received() const;
    QStringList thread() const;
    /// As Thunderbird keeps it: without the outer brackets.
    bool hasId(QByteArrayView messageId) const;
    /// Whether Thunderbird has marked it in an mbox as one that is gone.
    bool isExpunged() const;
    /// Attachments aren't part of it.
    QString text() const;
    /// The iCalendar part with which a calendar program invites or calls the invitation off; empty for its answers.
    QByteArray invitation() const;
    bool isCancellation() const { return invitationMethod() == "CANCEL"; }

private:
    const char* header(const char* name) const;
    QByteArray invitationMethod() const;

    Mime::Owned<GMimeMessage> m_message; ///< null when the file holds no mail
};
