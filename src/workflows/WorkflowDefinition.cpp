#include "workflows/WorkflowDefinition.h"

#include "base/text/UuidText.h"
#include "workflows/JsonReader.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
QJsonObject jsonOf(const QMap<QString, QString>& map)
{
    QJsonObject json;
    for (const auto& [key, value] : map.asKeyValueRange())
        json.insert(key, value);
    return json;
}
} // namespace

QString WorkflowStepDefinition::description() const
{
    return u"%1 — %2"_s.arg(displayName(provider), displayName(provider, actionType));
}

QList<WorkflowStepDefinition> WorkflowDefinition::sortedSteps() const
{
    QList<WorkflowStepDefinition> sorted;
    for (const WorkflowStepDefinition& step : steps)
        sorted.insert(std::ranges::upper_bound(sorted, step.order, {}, &WorkflowStepDefinition::order), step);
    return sorted;
}

QJsonObject WorkflowDefinition::toJson() const
{
    QJsonArray stepList;
    for (const WorkflowStepDefinition& step : steps) {
        stepList.append(QJsonObject{{u"id"_s, uuidText(step.id)},
                                    {u"provider"_s, rawValue(step.provider)},
                                    {u"actionType"_s, rawValue(step.actionType)},
                                    {u"staticParameters"_s, jsonOf(step.staticParameters)},
                                    {u"mappedParameters"_s, jsonOf(step.mappedParameters)},
                                    {u"requiresApproval"_s, step.requiresApproval},
                                    {u"order"_s, step.order}});
    }
    return {{u"id"_s, uuidText(id)},
            {u"name"_s, name},
            {u"description"_s, description},
            {u"trigger"_s, QJsonObject{{u"providerType"_s, rawValue(trigger.providerType)},
                                       {u"actionType"_s, rawValue(trigger.actionType)},
                                       {u"contentPatterns"_s, QJsonArray::fromStringList(trigger.contentPatterns)},
                                       {u"requireAll"_s, trigger.requireAll}}},
            {u"steps"_s, stepList},
            {u"isActive"_s, isActive},
            {u"createdAt"_s, ReferenceDate::seconds(createdAt)},
            {u"updatedAt"_s, ReferenceDate::seconds(updatedAt)}};
}

std::optional<WorkflowDefinition> WorkflowDefinition::fromJson(const QJsonObject& json)
{
    JsonReader read;
    const QJsonValue trigger = json[u"trigger"];
    WorkflowDefinition workflow{.id = read.id(json[u"id"]),
                                .name = read.text(json[u"name"]),
                                .description = read.text(json[u"description"]),
                                .trigger = {.providerType = read.term<ActionProviderType>(trigger[u"providerType"]),
                                            .actionType = read.term<ActionType>(trigger[u"actionType"]),
                                            .requireAll = read.flag(trigger[u"requireAll"])},
                                .isActive = read.flag(json[u"isActive"]),
                                .createdAt = read.date(json[u"createdAt"]),
                                .updatedAt = read.date(json[u"updatedAt"])};
    for (const QJsonValue pattern : read.list(trigger[u"contentPatterns"]))
        workflow.trigger.contentPatterns << read.text(pattern);
    for (const QJsonValue step : read.list(json[u"steps"])) {
        workflow.steps.append({.id = read.id(step[u"id"]),
                               .provider = read.term<ActionProviderType>(step[u"provider"]),
                               .actionType = read.term<ActionType>(step[u"actionType"]),
                               .staticParameters = read.map(step[u"staticParameters"]),
                               .mappedParameters = read.map(step[u"mappedParameters"]),
                               .requiresApproval = read.flag(step[u"requiresApproval"]),
                               .order = read.as(QJsonValue::Double, step[u"order"]).toInteger()});
    }
    return read.isValid ? std::optional(workflow) : std::nullopt;
}
