#pragma once

#include "actions/ActionRequest.h"
#include "actions/mail/MailRule.h"
#include "platform/Mail.h"

/// Interprets the parameters of email requests. Throws an Error if they don't make sense.
namespace MailRequest {
/// The query for the emails to list.
MailQuery listQuery(const ActionRequest& request);
/// How many days to look back when reading emails from a sender.
qint64 days(const ActionRequest& request);
/// The query for the emails to delete, by sender or subject.
MailQuery deletionQuery(const ActionRequest& request);
/// Whether the email with the requested number matches everything else in the request.
bool mayReferTo(const ActionRequest& request, const MailMessage& mail);
MailRule rule(const ActionRequest& request);

OutgoingMail newMail(const ActionRequest& request);

/// Returns the number of the email to answer or delete, as it was given. Empty if a reply doesn't have one. Returns
/// nothing if the request isn't about a single email.
std::optional<QString> number(const ActionRequest& request);
OutgoingMail reply(const ActionRequest& request, const MailMessage& original);
bool isDraft(const ActionRequest& request);

/// Whether the email is supposed to contain a file or another email. Quorin can't send either.
bool promisesAttachment(const ActionRequest& request);
/// Whether the address is in this text. It may have been dictated: "ann at example dot com".
bool isMentioned(const QString& address, const QString& text);

/// The beginning of the message if the email system fails: "Failed to send email".
QString failure(const ActionRequest& request);
} // namespace MailRequest
