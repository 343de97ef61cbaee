#pragma once

#include "platform/MailAddress.h"

#include <QDateTime>
#include <QStringList>

/// A mail that the user has received. Sender and subject never hold a line break.
struct MailMessage
{
    QString id = {};   ///< stays the same when a mail program marks it
    QString file = {}; ///< where it lay when it was read
    MailAddress sender = {};
    QList<MailAddress> replyTo = {}; ///< who wants the answer instead
    QString deliveredTo = {};        ///< the user's address that it came to, if a server has noted it
    QString subject = {};
    QDateTime received = {};
    QString text = {}; ///< plain text, also of a mail in HTML
    bool isUnread = false;
    bool isAnswered = false;
    QStringList thread = {};     ///< the Message-IDs that an answer refers to, this mail's own last
    QByteArray invitation = {};  ///< of a calendar program, for `Calendar::invitation`
    bool isCancellation = false; ///< the appointment in it won't take place

    QList<MailAddress> answerGoesTo() const { return replyTo.isEmpty() ? QList{sender} : replyTo; }

    bool operator==(const MailMessage&) const = default;
};

struct OutgoingMail
{
    QList<MailAddress> to = {};
    QList<MailAddress> cc = {};
    QString from = {}; ///< which of the user's addresses; empty: the usual one
    QString subject = {};
    QString text = {};
    QStringList thread = {}; ///< of the mail that it answers
};
