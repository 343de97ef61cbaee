#pragma once

#include "workflows/triage/InboxTriageResult.h"

/// What the model is asked about the unread mails, and what is made of its reply.
namespace InboxSorting {
/// Numbers the mails from 1, and holds their texts as they are given.
QString prompt(const QList<MailMessage>& mails);

/// Every mail once, in the four groups. Of a reply that is cut off the whole entries count, and of two entries for one
/// mail the first. A mail without an entry stands under FYI Only, with its beginning for a summary.
InboxTriageResult sorted(const QList<MailMessage>& mails, const QString& reply);
} // namespace InboxSorting
