#pragma once

#include "actions/ActionRequest.h"
#include "actions/mail/MailRule.h"
#include "platform/Mail.h"

/// What the parameters of a request for mail mean. Those that make no sense throw an Error.
namespace MailRequest {
MailQuery toRead(const ActionRequest& request);
/// How far a read by sender looks back.
qint64 days(const ActionRequest& request);
MailQuery toDelete(const ActionRequest& request);
MailRule rule(const ActionRequest& request);

OutgoingMail newMail(const ActionRequest& request);

/// The number of the mail that is answered, as it was given; empty for the newest. Nothing for what is no reply.
std::optional<QString> answeredNumber(const ActionRequest& request);
OutgoingMail reply(const ActionRequest& request, const MailMessage& original);
bool isDraft(const ActionRequest& request);

/// What the error begins with when the mail system fails at it: "Failed to send email".
QString failure(const ActionRequest& request);
} // namespace MailRequest
