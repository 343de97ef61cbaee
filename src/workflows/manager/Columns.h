#pragma once

#include "actions/audit/ActionAuditEntry.h"
#include "actions/policy/ActionPolicy.h"
#include "ui/table/RecordTable.h"
#include "workflows/WorkflowDefinition.h"

// What the tables of the policy manager show of their records. Each reads from a list that must outlive it.

RecordTable* newPolicyTable(const QList<ActionPolicy>& policies);
RecordTable* newAuditTable(const QList<ActionAuditEntry>& entries);
RecordTable* newWorkflowTable(const QList<WorkflowDefinition>& workflows);
