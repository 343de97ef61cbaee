#pragma once

#include "base/Task.h"
#include "workflows/triage/InboxTriageResult.h"

class ActionCoordinator;

namespace InboxTriageController {
/// Proposes to read the inbox, and asks the model to sort all unread emails in a single request. If there are none, the
/// result doesn't have any categories. Throws the model's error, or an Error that explains why no emails were read.
Task<InboxTriageResult> triageInbox(ActionCoordinator* coordinator, std::stop_token stop);
} // namespace InboxTriageController
