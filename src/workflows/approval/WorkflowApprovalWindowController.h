#pragma once

#include "ui/QuestionWindow.h"
#include "workflows/TriggerData.h"
#include "workflows/WorkflowDefinition.h"

/// Asks whether a workflow may run, and answers with its data as the user has left it. Closing it rejects, and so does
/// leaving it alone until its time is over.
class WorkflowApprovalWindowController : public QuestionWindow<std::optional<TriggerData>>
{
public:
    static Task<std::optional<TriggerData>> present(const WorkflowDefinition& workflow,
                                                    const TriggerData& extractedData, std::chrono::milliseconds limit);

private:
    WorkflowApprovalWindowController(const WorkflowDefinition& workflow, const TriggerData& extractedData);
};
