#pragma once

#include "base/Task.h"
#include "platform/MailMessage.h"

/// Whether a mail program for the whole system is installed, and set up to pass this mail on to other computers. Some
/// take any mail, and tell only a mailbox that nobody reads when they can't.
Task<bool> canSendBySendmail(OutgoingMail mail, std::stop_token stop);

/// Hands a mail to the system's `sendmail`, which adds sender and date. Throws an Error unless it was accepted. Returns
/// a copy for the user's mailbox, which has the date, and the sender if that was chosen or msmtp tells it.
Task<QByteArray> sendBySendmail(OutgoingMail mail, std::chrono::milliseconds limit, std::stop_token stop);
