#pragma once

#include "platform/MailMessage.h"

/// Mails as the user and the workflows read them.
namespace MailText {
/// Each mail takes a line "**1.** subject" and indented ones below; nothing in a mail can begin a line.
QString formatEmailList(const QList<MailMessage>& messages);
/// What that list says of one mail, from its subject on.
QString entry(const MailMessage& message);

/// Says in the approval window which mail is answered.
QString description(const MailMessage& message);

/// Says there how many mails are deleted, and whose.
QString summary(const QList<MailMessage>& messages);

/// "On …, … wrote:" and the beginning of its text.
QString quotation(const MailMessage& message);
} // namespace MailText
