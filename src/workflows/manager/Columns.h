#pragma once

#include "actions/audit/ActionAuditEntry.h"
#include "actions/policy/ActionPolicy.h"
#include "ui/table/RecordTable.h"
#include "workflows/WorkflowDefinition.h"

// Each function creates a table that shows the current contents of the list. The list must outlive the table.

RecordTable* newPolicyTable(const QList<ActionPolicy>& policies);
RecordTable* newAuditTable(const QList<ActionAuditEntry>& entries);
RecordTable* newWorkflowTable(const QList<WorkflowDefinition>& workflows);
