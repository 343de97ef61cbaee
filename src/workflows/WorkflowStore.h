#pragma once

#include "storage/SwitchableStore.h"
#include "workflows/WorkflowDefinition.h"

/// The workflows, the newest first. None is ever removed: it is switched off instead. `changed` follows every save.
class WorkflowStore : public SwitchableStore<WorkflowDefinition, &WorkflowDefinition::isActive>
{
public:
    static WorkflowStore& shared();

    /// Installs the built-in workflow once the rows have been read, if they hold none.
    WorkflowStore(const QString& folder, KeychainManager& keychain);

    /// Makes an appointment of an invitation, and drafts the reply.
    static WorkflowDefinition builtIn();

    QList<WorkflowDefinition> cachedWorkflows() const { return records(); }
    QList<WorkflowDefinition> activeWorkflows() const { return switchedOn(); }
    void setActive(const QUuid& id, bool isActive) { setSwitch(id, isActive); }

private:
    void installBuiltIn();
};
