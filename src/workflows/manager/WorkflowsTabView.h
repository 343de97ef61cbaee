#pragma once

#include "ui/layout/ScrollView.h"
#include "workflows/WorkflowDefinition.h"

class ActionPolicyStore;
class RecordTable;
class Settings;
class WorkflowStore;

/// The switches of what works by itself: briefings, screenshot names, screen context and the workflows.
class WorkflowsTabView : public ScrollView
{
    Q_OBJECT

public:
    WorkflowsTabView(WorkflowStore& workflows, ActionPolicyStore& policies, Settings& settings);

    /// Shows the workflows anew, and what keeps each feature from working. The switches follow their settings anyway.
    void reloadData();

private:
    void showWorkflows();

    WorkflowStore& m_workflows;
    QList<WorkflowDefinition> m_displayedWorkflows;
    RecordTable* const m_table;
};
