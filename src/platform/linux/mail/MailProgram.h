#pragma once

#include "base/Task.h"
#include "platform/linux/mail/ThunderbirdProfile.h"
#include "platform/MailMessage.h"

/// Opens a draft in the desktop's email program. Throws an Error if there isn't one.
Task<> openInMailProgram(OutgoingMail mail, std::stop_token stop);
/// Opens a draft in Thunderbird with the account that the email names, which isn't possible in any other way. Returns
/// false if Thunderbird can't be started.
Task<bool> openInThunderbird(OutgoingMail mail, ThunderbirdProfile thunderbird, std::stop_token stop);
