#pragma once

#include "actions/ActionResult.h"
#include "base/Task.h"
#include "workflows/WorkflowTriggerMatcher.h"

class ActionCoordinator;
class WorkflowStore;

/// The road from an executed action to the workflow that it sets off: match, read the whole mail, extract, ask, run.
class WorkflowHandOff
{
public:
    static WorkflowHandOff& shared();

    /// Without a store it opens the shared one, when there is first something to match.
    explicit WorkflowHandOff(ActionCoordinator& coordinator, WorkflowStore* store = nullptr);

    /// Runs the first workflow that matches what an action has put out, and tells the user when it stops halfway.
    Task<> checkWorkflowTriggers(ActionRequest request, ActionResult result);

private:
    Task<QList<WorkflowDefinition>> activeWorkflows();
    /// Also after the next start its mail isn't offered again.
    void keepHandled(const std::optional<MailMessage>& mail);

    ActionCoordinator& m_coordinator;
    WorkflowStore* const m_store;
    WorkflowTriggerMatcher m_matcher;
    QSet<QString> m_outdated; ///< mails that were handled in earlier runs, or whose appointment has changed since; the
                              ///< one that calls it off may be deleted before the others
};
