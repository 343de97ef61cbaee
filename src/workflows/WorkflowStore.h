#pragma once

#include "storage/SwitchableStore.h"
#include "workflows/WorkflowDefinition.h"

/// The workflows, newest first. They're never deleted, only turned off. `changed` is sent after every save.
class WorkflowStore : public SwitchableStore<WorkflowDefinition, &WorkflowDefinition::isActive>
{
public:
    static WorkflowStore& shared();

    /// Installs the built-in workflow if the store turns out to be empty.
    WorkflowStore(const QString& folder, KeychainManager& keychain);

    /// The built-in workflow: turns an invitation into a calendar event, and drafts the reply.
    static WorkflowDefinition builtIn();

    QList<WorkflowDefinition> cachedWorkflows() const { return records(); }
    QList<WorkflowDefinition> activeWorkflows() const { return switchedOn(); }
    void setActive(const QUuid& id, bool isActive) { setSwitch(id, isActive); }

private:
    void installBuiltIn();
};
