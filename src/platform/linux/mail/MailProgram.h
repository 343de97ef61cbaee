#pragma once

#include "base/Task.h"
#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/MailMessage.h"

/// Opens a draft in the desktop's mail program. Throws an Error when there is none.
Task<> openInMailProgram(OutgoingMail mail, std::stop_token stop);
/// The same there, from the account that the mail names, which no other way can do. False when it can't be started.
Task<bool> openInThunderbird(OutgoingMail mail, ThunderbirdProfile thunderbird, std::stop_token stop);
