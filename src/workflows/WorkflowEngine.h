#pragma once

#include "base/Task.h"
#include "workflows/WorkflowDefinition.h"
#include "workflows/WorkflowExecution.h"

class ActionCoordinator;

namespace WorkflowEngine {
/// Proposes the steps one after the other, up to the first that doesn't succeed; those before it aren't undone. What a
/// step puts out may add to the data of the later ones, and replaces none. Numbers count in these lists.
Task<WorkflowExecution> execute(WorkflowDefinition workflow, TriggerData triggerData, NumberedLists lists,
                                ActionCoordinator* coordinator);
} // namespace WorkflowEngine
