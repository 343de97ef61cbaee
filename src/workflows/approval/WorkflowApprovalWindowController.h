#pragma once

#include "actions/approval/ApprovalWindow.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

/// Asks whether a workflow may run, and answers with its data as the user has left it.
class WorkflowApprovalWindowController : public ApprovalWindow<TriggerData>
{
public:
    static Task<std::optional<TriggerData>> present(const WorkflowDefinition& workflow,
                                                    const TriggerData& extractedData, std::chrono::milliseconds limit);

private:
    WorkflowApprovalWindowController(const WorkflowDefinition& workflow, const TriggerData& extractedData,
                                     std::chrono::milliseconds limit);
};
