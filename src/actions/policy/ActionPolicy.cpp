#include "actions/policy/ActionPolicy.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"

#include <algorithm>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
struct Key
{
    QStringView name;
    QJsonValue::Type type;
};

constexpr Key policyKeys[] = {
    {u"name", QJsonValue::String},      {u"allowedActions", QJsonValue::Array},
    {u"isActive", QJsonValue::Bool},    {u"createdAt", QJsonValue::Double},
    {u"updatedAt", QJsonValue::Double}, {u"isEnterpriseLocked", QJsonValue::Bool},
    {u"priority", QJsonValue::Double},
};
constexpr Key windowKeys[] = {
    {u"startHour", QJsonValue::Double}, {u"endHour", QJsonValue::Double}, {u"weekdaysOnly", QJsonValue::Bool}};

constexpr std::pair<QStringView, QStringList ActionPolicy::*> lists[] = {
    {u"scopeContacts", &ActionPolicy::scopeContacts},
    {u"scopeDomains", &ActionPolicy::scopeDomains},
    {u"blockedContentPatterns", &ActionPolicy::blockedContentPatterns},
    {u"scopeMCPTools", &ActionPolicy::scopeMCPTools},
};

bool hasAll(const QJsonObject& json, std::span<const Key> keys)
{
    return std::ranges::all_of(keys, [&](const Key& key) { return json[key.name].type() == key.type; });
}

/// False when a scope is there but unreadable: without it the policy would allow more than was meant.
bool readScopes(const QJsonObject& json, ActionPolicy& policy)
{
    const auto isGiven = [](const QJsonValue& value) { return !value.isUndefined() && !value.isNull(); };
    for (const auto& [key, list] : lists) {
        policy.*list = json[key].toVariant().toStringList();
        if (isGiven(json[key]) && json[key] != QJsonArray::fromStringList(policy.*list))
            return false;
    }
    if (!isGiven(json[u"scopeTimeWindow"]))
        return true;
    const QJsonObject window = json[u"scopeTimeWindow"].toObject();
    policy.scopeTimeWindow = {window[u"startHour"].toInt(), window[u"endHour"].toInt(),
                              window[u"weekdaysOnly"].toBool()};
    return hasAll(window, windowKeys);
}
} // namespace

bool TimeWindow::contains(const QDateTime& localTime) const
{
    if (weekdaysOnly && localTime.date().dayOfWeek() >= Qt::Saturday)
        return false;
    const int hour = localTime.time().hour();
    return startHour <= endHour ? startHour <= hour && hour < endHour : startHour <= hour || hour < endHour;
}

QJsonObject ActionPolicy::toJson() const
{
    QJsonArray actions;
    for (const ActionType action : allowedActions)
        actions.append(rawValue(action));
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"name"_s, name},
                     {u"provider"_s, rawValue(provider)},
                     {u"allowedActions"_s, actions},
                     {u"approvalMode"_s, rawValue(approvalMode)},
                     {u"isActive"_s, isActive},
                     {u"createdAt"_s, ReferenceDate::seconds(createdAt)},
                     {u"updatedAt"_s, ReferenceDate::seconds(updatedAt)},
                     {u"isEnterpriseLocked"_s, isEnterpriseLocked},
                     {u"priority"_s, priority}};
    for (const auto& [key, list] : lists) {
        if (!(this->*list).isEmpty())
            json.insert(key, QJsonArray::fromStringList(this->*list));
    }
    if (scopeTimeWindow)
        json.insert(u"scopeTimeWindow", QJsonObject{{u"startHour"_s, scopeTimeWindow->startHour},
                                                    {u"endHour"_s, scopeTimeWindow->endHour},
                                                    {u"weekdaysOnly"_s, scopeTimeWindow->weekdaysOnly}});
    return json;
}

std::optional<ActionPolicy> ActionPolicy::fromJson(const QJsonObject& json)
{
    const QUuid id = QUuid::fromString(json[u"id"].toString());
    const auto provider = fromRawValue<ActionProviderType>(json[u"provider"].toString());
    const auto mode = fromRawValue<ApprovalMode>(json[u"approvalMode"].toString());
    if (id.isNull() || !provider || !mode || !hasAll(json, policyKeys))
        return {};

    ActionPolicy policy{.id = id,
                        .name = json[u"name"].toString(),
                        .provider = *provider,
                        .approvalMode = *mode,
                        .isActive = json[u"isActive"].toBool(),
                        .createdAt = ReferenceDate::date(json[u"createdAt"].toDouble()),
                        .updatedAt = ReferenceDate::date(json[u"updatedAt"].toDouble()),
                        .isEnterpriseLocked = json[u"isEnterpriseLocked"].toBool(),
                        .priority = json[u"priority"].toInt()};
    for (const QJsonValue name : json[u"allowedActions"].toArray()) {
        const auto action = fromRawValue<ActionType>(name.toString());
        if (!action)
            return {};
        policy.allowedActions.append(*action);
    }
    return readScopes(json, policy) ? std::optional(policy) : std::nullopt;
}

QList<ActionType> allActionTypes()
{
    QList<ActionType> actions;
    for (const auto& term : actionTerms<ActionType>())
        actions.append(term.value);
    return actions;
}

QStringList listEntries(const QString& text, QChar separator)
{
    QStringList entries = text.split(separator);
    for (QString& entry : entries)
        entry = entry.trimmed();
    entries.removeAll(QString());
    return entries;
}
