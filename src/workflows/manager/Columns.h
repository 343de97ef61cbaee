#pragma once

#include "actions/audit/ActionAuditEntry.h"
#include "actions/policy/ActionPolicy.h"
#include "ui/table/RecordTable.h"
#include "workflows/WorkflowDefinition.h"

// The tables in the policy manager. Each one reads from a list that must outlive it.

RecordTable* newPolicyTable(const QList<ActionPolicy>& policies);
RecordTable* newAuditTable(const QList<ActionAuditEntry>& entries);
RecordTable* newWorkflowTable(const QList<WorkflowDefinition>& workflows);
