#pragma once

#include "actions/ActionResult.h"
#include "workflows/TriggerData.h"

enum class WorkflowExecutionStatus { completed, failed };

/// How one run of a workflow went.
struct WorkflowExecution
{
    WorkflowExecutionStatus status = WorkflowExecutionStatus::completed;
    qsizetype currentStepIndex = 0; ///< of the last step that was proposed, among the sorted ones
    TriggerData extractedData = {};
    QList<ActionResult> stepResults = {};
};
