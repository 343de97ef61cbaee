#pragma once

#include "workflows/triage/InboxTriageResult.h"

/// The prompt that asks a model to sort unread emails, and the emails sorted by its reply.
namespace InboxSorting {
/// Numbers the emails from 1. Doesn't shorten their text, so the caller has to.
QString prompt(const QList<MailMessage>& mails);

/// Sorts the emails into the four groups. If the reply is cut off, uses its complete entries. If there are two
/// entries for an email, uses the first one. An email without an entry goes into FYI Only, with its beginning as the
/// summary, and so do emails that the model never got.
InboxTriageResult sorted(const QList<MailMessage>& mails, const QString& reply,
                         const QList<MailMessage>& unsentMails = {});
} // namespace InboxSorting
