/*
 * Converts workflows to and from their stored JSON form, and puts their steps into the order in
 * which they run. `toJson` and `fromJson` mirror each other: they have to agree on each key and on
 * how IDs, enums and dates are written. The steps are stored as they're listed, and `sortedSteps`
 * orders a copy when it's needed.
 */
#include "workflows/WorkflowDefinition.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

QString WorkflowStepDefinition::description() const
{
    // Passes both names in one call, so a percent sign in the first name can't be taken for a
    // placeholder.
    return u"%1 — %2"_s.arg(displayName(provider), displayName(provider, actionType));
}

QList<WorkflowStepDefinition> WorkflowDefinition::sortedSteps() const
{
    QList<WorkflowStepDefinition> sorted;
    // `upper_bound` finds the place behind all steps with the same `order`, which keeps ties as
    // they're listed. Orders 2, 1, 2 become 1, 2, 2, with the first 2 still ahead of the second.
    for (const WorkflowStepDefinition& step : steps)
        sorted.insert(std::ranges::upper_bound(sorted, step.order, {}, &WorkflowStepDefinition::order), step);
    return sorted;
}

QJsonObject WorkflowDefinition::toJson() const
{
    QJsonArray stepList;
    // Uses the listed order rather than the sorted one, because it decides between steps with the
    // same `order` and would otherwise change when a workflow is saved and loaded.
    for (const WorkflowStepDefinition& step : steps) {
        stepList.append(QJsonObject{{u"id"_s, uuidText(step.id)},
                                    {u"provider"_s, rawValue(step.provider)},
                                    {u"actionType"_s, rawValue(step.actionType)},
                                    {u"staticParameters"_s, JsonReader::objectOf(step.staticParameters)},
                                    {u"mappedParameters"_s, JsonReader::objectOf(step.mappedParameters)},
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

WorkflowDefinition WorkflowDefinition::fromJson(const QJsonObject& json)
{
    // This reader throws on the first bad field, so no partly filled workflow is returned.
    const JsonReader read(json);
    const JsonReader trigger = read.object(u"trigger");
    // The ID and the dates have to be set here: a field that's left out would silently get its
    // default, which is a new ID or the current time. Only the steps are left out, because they're
    // added below.
    WorkflowDefinition workflow{
        .id = read.id(u"id"),
        .name = read.text(u"name"),
        .description = read.text(u"description"),
        .trigger = {.providerType = trigger.enumValue(u"providerType", fromRawValue<ActionProviderType>),
                    .actionType = trigger.enumValue(u"actionType", fromRawValue<ActionType>),
                    .contentPatterns = trigger.texts(u"contentPatterns"),
                    .requireAll = trigger.flag(u"requireAll")},
        .isActive = read.flag(u"isActive"),
        .createdAt = read.date(u"createdAt"),
        .updatedAt = read.date(u"updatedAt")};
    for (const JsonReader& step : read.objects(u"steps")) {
        workflow.steps.append({.id = step.id(u"id"),
                               .provider = step.enumValue(u"provider", fromRawValue<ActionProviderType>),
                               .actionType = step.enumValue(u"actionType", fromRawValue<ActionType>),
                               .staticParameters = step.textsByName(u"staticParameters"),
                               .mappedParameters = step.textsByName(u"mappedParameters"),
                               .requiresApproval = step.flag(u"requiresApproval"),
                               .order = step.integer<qint64>(u"order")});
    }
    return workflow;
}
