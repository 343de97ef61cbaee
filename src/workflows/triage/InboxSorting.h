#pragma once

#include "workflows/triage/InboxTriageResult.h"

/// Asks the model to sort unread emails, and evaluates the reply.
namespace InboxSorting {
/// The emails are numbered from 1. Their text isn't shortened.
QString prompt(const QList<MailMessage>& mails);

/// Sorts the emails into the four groups. If the reply is cut off, uses its complete entries. If there are two
/// entries for an email, uses the first one. An email without an entry goes into FYI Only, with its beginning as the
/// summary.
InboxTriageResult sorted(const QList<MailMessage>& mails, const QString& reply);
} // namespace InboxSorting
