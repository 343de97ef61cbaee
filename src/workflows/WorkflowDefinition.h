#pragma once

#include "actions/ActionRequest.h"

/// The action whose output a workflow checks, and what to look for in it.
struct WorkflowTrigger
{
    ActionProviderType providerType = {};
    ActionType actionType = {};
    QStringList contentPatterns = {}; ///< regular expressions; case is ignored
    bool requireAll = false;          ///< whether all patterns have to match, rather than any of them

    bool operator==(const WorkflowTrigger&) const = default;
};

struct WorkflowStepDefinition
{
    QUuid id = QUuid::createUuid();
    ActionProviderType provider = {};
    ActionType actionType = {};
    ActionParameters staticParameters = {};
    QMap<QString, QString> mappedParameters = {}; ///< maps each parameter to the `TriggerKey` that fills it
    bool requiresApproval = false;                ///< stored but not used: policies decide what needs approval
    qint64 order = 0;

    /// The service and the action: "Calendar — Create".
    QString description() const;

    bool operator==(const WorkflowStepDefinition&) const = default;
};

/// A rule: if an action's output matches the trigger and the user agrees, the steps are proposed.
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

    /// The steps in the order in which they run: by `order`, and then as they're listed.
    QList<WorkflowStepDefinition> sortedSteps() const;

    QJsonObject toJson() const;
    /// Throws a JsonError if a field is missing, has the wrong type, or contains an unknown name.
    static WorkflowDefinition fromJson(const QJsonObject& json);

    bool operator==(const WorkflowDefinition&) const = default;
};
