#pragma once

#include "actions/approval/ApprovalWindow.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

/// Asks the user whether to run a workflow.
class WorkflowApprovalWindowController : public ApprovalWindow<TriggerData>
{
public:
    /// Returns the data with the user's changes, or nothing if the user rejects the workflow or the time is up.
    static Task<std::optional<TriggerData>> present(const WorkflowDefinition& workflow,
                                                    const TriggerData& extractedData, std::chrono::milliseconds limit);

private:
    WorkflowApprovalWindowController(const WorkflowDefinition& workflow, const TriggerData& extractedData,
                                     std::chrono::milliseconds limit);
};
