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

    /// Without a store, opens the shared one, but only when there's something to check.
    explicit WorkflowHandOff(ActionCoordinator& coordinator, WorkflowStore* store = nullptr);

    /// Runs the first workflow that matches the action's output. Tells the user if it stops halfway.
    Task<> checkWorkflowTriggers(ActionRequest request, ActionResult result);

private:
    /// Leaves out workflows with a step that needs a service that's turned off.
    Task<QList<WorkflowDefinition>> activeWorkflows();
    /// Makes sure that this email isn't offered again, even after a restart.
    void rememberHandled(const std::optional<MailMessage>& mail);

    ActionCoordinator& m_coordinator;
    WorkflowStore* const m_store;
    WorkflowTriggerMatcher m_matcher;
    /// Emails that were handled before, or whose event has changed since then. They're remembered, because the email
    /// that cancels an event may be deleted before the others.
    QSet<QString> m_outdated;
};
