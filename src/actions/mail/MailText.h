#pragma once

#include "platform/MailMessage.h"

/// Mails as the user and the workflows read them.
namespace MailText {
/// Each mail takes a line "**1.** subject" and indented ones below; nothing in a mail can begin a line.
QString formatEmailList(const QList<MailMessage>& messages);
/// What that list says of one mail, from its subject on.
QString entry(const MailMessage& message);

// In the approval window:

/// Says which mail is deleted.
QString description(const MailMessage& message);
/// Says which ones go to the trash; of many only whose they are.
QString toDelete(const QList<MailMessage>& messages, const QString& trash);
/// Says who gets the answer, and to which mail.
QString recipients(const MailMessage& message);
/// Says below a heading whose mails these are.
QString summary(const QString& heading, const QList<MailMessage>& messages);

/// "On …, … wrote:" and the beginning of its text.
QString quotation(const MailMessage& message);
} // namespace MailText
