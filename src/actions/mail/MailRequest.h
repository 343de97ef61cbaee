#pragma once

#include "actions/ActionRequest.h"
#include "actions/mail/MailRule.h"
#include "platform/Mail.h"

/// What the parameters of a request for mail mean. Those that make no sense throw an Error.
namespace MailRequest {
MailQuery toRead(const ActionRequest& request);
/// How far a read by sender looks back.
qint64 days(const ActionRequest& request);
/// The mails of a sender or with a subject.
MailQuery toDelete(const ActionRequest& request);
/// Whether a mail that is named by its number agrees with all else that is said of it.
bool mayMean(const ActionRequest& request, const MailMessage& mail);
MailRule rule(const ActionRequest& request);

OutgoingMail newMail(const ActionRequest& request);

/// The number of the mail that is answered or deleted, as it was given; empty for a reply that lacks one. Nothing when
/// the request names no single mail.
std::optional<QString> number(const ActionRequest& request);
OutgoingMail reply(const ActionRequest& request, const MailMessage& original);
bool isDraft(const ActionRequest& request);

/// What the error begins with when the mail system fails at it: "Failed to send email".
QString failure(const ActionRequest& request);
} // namespace MailRequest
