#pragma once

#include "base/Task.h"
#include "workflows/triage/InboxTriageResult.h"

class ActionCoordinator;

namespace InboxTriageController {
/// Proposes to read the inbox, and has the model sort the unread mails in one request; without any, the result has no
/// categories. Throws the model's error, or an Error that tells why nothing was read.
Task<InboxTriageResult> triageInbox(ActionCoordinator* coordinator, std::stop_token stop);
} // namespace InboxTriageController
