#pragma once

#include "actions/ActionResult.h"
#include "base/Task.h"
#include "workflows/WorkflowTriggerMatcher.h"

class ActionCoordinator;
class WorkflowStore;

/// Runs the workflow that an executed action triggers: checks the triggers, reads the whole email, extracts the facts,
/// asks the user, and starts the workflow.
class WorkflowHandOff
{
public:
    static WorkflowHandOff& shared();

    /// Without a `store`, uses the shared one, which is only opened when there's something to check.
    explicit WorkflowHandOff(ActionCoordinator& coordinator, WorkflowStore* store = nullptr);

    /// Runs the first workflow that matches the action's output. Tells the user if it stops halfway.
    Task<> checkWorkflowTriggers(ActionRequest request, ActionResult result);
    /// Call this when Quorin quits, before open questions close. Unanswered invitations are then offered again next
    /// time.
    void shutDown() { m_isEnding = true; }

private:
    /// Leaves out workflows with a step that needs a service that's turned off.
    Task<QList<WorkflowDefinition>> activeWorkflows();
    /// Makes sure that this email isn't offered again, even after a restart.
    void rememberHandled(const std::optional<MailMessage>& mail);

    ActionCoordinator& m_coordinator;
    WorkflowStore* const m_store;
    WorkflowTriggerMatcher m_matcher;
    bool m_isEnding = false;
    /// The IDs of emails that were already handled, or whose event has been changed or canceled since then. They're
    /// remembered, because the user may delete the cancellation and keep the invitation.
    QSet<QString> m_outdatedMails;
};
