#pragma once

#include "actions/ActionResult.h"
#include "workflows/TriggerData.h"

enum class WorkflowExecutionStatus { completed, failed };

/// The result of running a workflow.
struct WorkflowExecution
{
    WorkflowExecutionStatus status = WorkflowExecutionStatus::completed;
    qsizetype currentStepIndex = 0; ///< the last step that was proposed, as an index into the sorted steps
    TriggerData extractedData = {};
    QList<ActionResult> stepResults = {};
};
