#pragma once

#include "platform/MailAddress.h"

#include <QDateTime>
#include <QStringList>

/// An email that the user has received. The sender and the subject never contain line breaks.
struct MailMessage
{
    QString id = {};   ///< doesn't change when an email program marks the email
    QString file = {}; ///< the email's path when it was read
    MailAddress sender = {};
    QList<MailAddress> replyTo = {}; ///< addresses that the sender wants answers to go to instead
    QString deliveredTo = {};        ///< the user's address that it was sent to, if a server has recorded it
    QString subject = {};
    QDateTime received = {};
    QString text = {}; ///< plain text, even if the email is in HTML
    bool isUnread = false;
    bool isAnswered = false;
    QStringList thread = {};     ///< the Message-IDs that an answer refers to; this email's own is the last
    QByteArray invitation = {};  ///< from a calendar program, for `Calendar::invitation`
    bool isCancellation = false; ///< the invitation says that the appointment is canceled

    QList<MailAddress> replyRecipients() const { return replyTo.isEmpty() ? QList{sender} : replyTo; }

    bool operator==(const MailMessage&) const = default;
};

struct OutgoingMail
{
    QList<MailAddress> to = {};
    QList<MailAddress> cc = {};
    QString from = {}; ///< one of the user's addresses; if it's empty, the default one
    QString subject = {};
    QString text = {};
    QStringList thread = {}; ///< `MailMessage::thread` of the email that this one answers
};
