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
    explicit WorkflowHandOff(ActionCoordinator& coordinator, WorkflowStore* store = nullptr)
        : m_coordinator(coordinator), m_store(store)
    {
    }

    /// Runs the first workflow that matches what an action has put out, and tells the user when it stops halfway.
    Task<> checkWorkflowTriggers(ActionRequest request, ActionResult result);

private:
    Task<QList<WorkflowDefinition>> activeWorkflows();

    ActionCoordinator& m_coordinator;
    WorkflowStore* const m_store;
    WorkflowTriggerMatcher m_matcher;
    QSet<QString> m_outdated; ///< mails; the one that calls an appointment off may be deleted before the others
};
