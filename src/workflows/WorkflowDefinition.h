#pragma once

#include "actions/ActionRequest.h"

/// The action whose output a workflow looks at, and what it looks for.
struct WorkflowTrigger
{
    ActionProviderType providerType = {};
    ActionType actionType = {};
    QStringList contentPatterns = {}; ///< regular expressions, for any letter case
    bool requireAll = false;

    bool operator==(const WorkflowTrigger&) const = default;
};

struct WorkflowStepDefinition
{
    QUuid id = QUuid::createUuid();
    ActionProviderType provider = {};
    ActionType actionType = {};
    ActionParameters staticParameters = {};
    QMap<QString, QString> mappedParameters = {}; ///< from a parameter's name to the `TriggerKey` that fills it
    bool requiresApproval = false;                ///< only stored: the policies decide that
    qint64 order = 0;

    /// "Calendar — Create"
    QString description() const;

    bool operator==(const WorkflowStepDefinition&) const = default;
};

/// A rule: when an action's output matches the trigger and the user agrees, the steps are proposed.
struct WorkflowDefinition
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    QString description = {};
    WorkflowTrigger trigger = {};
    QList<WorkflowStepDefinition> steps = {};
    bool isActive = true;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;

    /// As they run: by `order`, and where that is equal as they are listed.
    QList<WorkflowStepDefinition> sortedSteps() const;

    QJsonObject toJson() const;
    /// Throws a JsonError when a field is missing, is mistyped or holds a name that this version doesn't know.
    static WorkflowDefinition fromJson(const QJsonObject& json);

    bool operator==(const WorkflowDefinition&) const = default;
};
