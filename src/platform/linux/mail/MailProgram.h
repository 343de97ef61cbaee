#pragma once

#include "base/Task.h"
#include "platform/MailMessage.h"

/// Opens a draft in the desktop's mail program. Throws an Error when there is none.
Task<> openInMailProgram(OutgoingMail mail, std::stop_token stop);
