#pragma once

#include "ui/layout/ScrollView.h"
#include "workflows/WorkflowDefinition.h"

class ActionPolicyStore;
class RecordTable;
class Settings;
class WorkflowStore;

/// The switches for everything that runs automatically: briefings, screenshot names, screen context, and the workflows.
class WorkflowsTabView : public ScrollView
{
public:
    WorkflowsTabView(WorkflowStore& workflows, ActionPolicyStore& policies, Settings& settings);

    /// Updates the list of workflows, and what keeps each feature from working. The switches follow their settings
    /// automatically.
    void reloadData();

private:
    void showWorkflows();

    WorkflowStore& m_workflows;
    QList<WorkflowDefinition> m_displayedWorkflows;
    RecordTable* const m_table;
};
