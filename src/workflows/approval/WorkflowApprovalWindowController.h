#pragma once

#include "actions/approval/ApprovalWindow.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

/// Asks the user whether to run a workflow. Returns its data with the user's changes.
class WorkflowApprovalWindowController : public ApprovalWindow<TriggerData>
{
public:
    static Task<std::optional<TriggerData>> present(const WorkflowDefinition& workflow,
                                                    const TriggerData& extractedData, std::chrono::milliseconds limit);

private:
    WorkflowApprovalWindowController(const WorkflowDefinition& workflow, const TriggerData& extractedData,
                                     std::chrono::milliseconds limit);
};
