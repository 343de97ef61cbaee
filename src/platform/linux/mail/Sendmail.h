#pragma once

#include "base/Task.h"
#include "platform/MailMessage.h"

/// Whether the system has a mail program that can send this email to other computers. Some programs accept any email,
/// and if they can't send it, report that only to a mailbox that nobody reads.
Task<bool> canUseSendmail(OutgoingMail mail, std::stop_token stop);

/// Passes an email to the system's `sendmail`, which adds the sender and the date. Throws an Error if it isn't
/// accepted. Returns a copy for the user's mailbox, which includes the date, and the sender if the email names one or
/// msmtp reveals it.
Task<QByteArray> sendBySendmail(OutgoingMail mail, std::chrono::milliseconds limit, std::stop_token stop);
