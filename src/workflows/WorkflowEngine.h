#pragma once

#include "base/Task.h"
#include "workflows/WorkflowDefinition.h"
#include "workflows/WorkflowExecution.h"

class ActionCoordinator;

namespace WorkflowEngine {
/// Proposes one step after another until one doesn't succeed. Earlier steps aren't undone. A step's output can add data
/// for later steps, but not replace any. Numbers in the data refer to `lists`.
Task<WorkflowExecution> execute(WorkflowDefinition workflow, TriggerData triggerData, NumberedLists lists,
                                ActionCoordinator* coordinator);
} // namespace WorkflowEngine
