#include "actions/policy/ActionPolicy.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
constexpr std::pair<QStringView, QStringList ActionPolicy::*> lists[] = {
    {u"scopeContacts", &ActionPolicy::scopeContacts},
    {u"scopeDomains", &ActionPolicy::scopeDomains},
    {u"blockedContentPatterns", &ActionPolicy::blockedContentPatterns},
    {u"scopeMCPTools", &ActionPolicy::scopeMCPTools},
};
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

ActionPolicy ActionPolicy::fromJson(const QJsonObject& json)
{
    const JsonReader read(json);
    ActionPolicy policy{.id = read.id(u"id"),
                        .name = read.text(u"name"),
                        .provider = read.enumValue(u"provider", fromRawValue<ActionProviderType>),
                        .approvalMode = read.enumValue(u"approvalMode", fromRawValue<ApprovalMode>),
                        .isActive = read.flag(u"isActive"),
                        .createdAt = read.date(u"createdAt"),
                        .updatedAt = read.date(u"updatedAt"),
                        .isEnterpriseLocked = read.flag(u"isEnterpriseLocked"),
                        .priority = read.integer<int>(u"priority")};
    for (const QString& name : read.texts(u"allowedActions")) {
        const auto action = fromRawValue<ActionType>(name);
        if (!action)
            JsonReader::refuse(u"allowedActions");
        policy.allowedActions.append(*action);
    }
    for (const auto& [key, list] : lists)
        policy.*list = read.ifPresent(&JsonReader::texts, key).value_or(QStringList());
    if (const auto window = read.ifPresent(&JsonReader::object, u"scopeTimeWindow"))
        policy.scopeTimeWindow = {window->integer<int>(u"startHour"), window->integer<int>(u"endHour"),
                                  window->flag(u"weekdaysOnly")};
    return policy;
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
