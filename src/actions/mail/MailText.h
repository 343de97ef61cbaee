#pragma once

#include "platform/MailMessage.h"

/// Formats emails for the user and for workflows.
namespace MailText {
/// Each email has a line "**1.** subject", followed by indented lines. Nothing in an email can begin a new line.
QString formatEmailList(const QList<MailMessage>& messages);
/// What the list says about a single email, starting with its subject.
QString entry(const MailMessage& message);

// For the approval window:

/// Says which email will be deleted.
QString description(const MailMessage& message);
/// Says which emails will be moved to the trash. If there are many, only lists the senders.
QString deletionSummary(const QList<MailMessage>& messages, const QString& trash);
/// Says who will get the answer, and to which email.
QString recipients(const MailMessage& message);
/// Lists the senders below a heading.
QString summary(const QString& heading, const QList<MailMessage>& messages);

/// The quotation below a reply: "On …, … wrote:" and the beginning of the original text.
QString quotation(const MailMessage& message);
} // namespace MailText
