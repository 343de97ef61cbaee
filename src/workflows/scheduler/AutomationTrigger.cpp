#include "workflows/scheduler/AutomationTrigger.h"

#include "base/EnumTable.h"
#include "base/text/UuidText.h"
#include "workflows/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto intervalNames = enumTable<RepeatInterval, QStringView>({
    {RepeatInterval::daily, u"daily"},
    {RepeatInterval::weekly, u"weekly"},
    {RepeatInterval::custom, u"custom"},
});

// A variant is an object with one key, the name of its case. The payload's members are named; a sole unnamed one "_0".

QJsonObject jsonOf(const NewEmail& event)
{
    return {{u"newEmail"_s, event.fromDomain ? QJsonObject{{u"fromDomain"_s, *event.fromDomain}} : QJsonObject()}};
}

QJsonObject jsonOf(const CalendarReminder& event)
{
    return {{u"calendarReminder"_s, QJsonObject{{u"minutesBefore"_s, event.minutesBefore}}}};
}

QJsonObject jsonOf(const AppLaunch&)
{
    return {{u"appLaunch"_s, QJsonObject()}};
}

QJsonObject jsonOf(const EventTrigger& event)
{
    const QJsonObject payload = std::visit([](const auto& kind) { return jsonOf(kind); }, event);
    return {{u"event"_s, QJsonObject{{u"_0"_s, payload}}}};
}

QJsonObject jsonOf(const TimeSchedule& schedule)
{
    QJsonArray days;
    for (const int day : schedule.daysOfWeek)
        days.append(day);
    QJsonObject payload{{u"hour"_s, schedule.hour}, {u"minute"_s, schedule.minute}, {u"daysOfWeek"_s, days}};
    if (schedule.repeatInterval)
        payload.insert(u"repeatInterval", intervalNames[int(*schedule.repeatInterval)].toString());
    return {{u"time"_s, QJsonObject{{u"_0"_s, payload}}}};
}

/// The name and the payload of the one case that the object has.
std::pair<QString, QJsonValue> caseOf(const QJsonValue& json, QStringList names, JsonReader& read)
{
    names.removeIf([&](const QString& name) { return json[name].isUndefined(); });
    read.isValid &= names.size() == 1;
    return {names.value(0), read.as(QJsonValue::Object, json[names.value(0)])};
}

bool isGiven(const QJsonValue& value)
{
    return !value.isUndefined() && !value.isNull();
}

EventTrigger eventFrom(const QJsonValue& json, JsonReader& read)
{
    const auto [name, payload] = caseOf(json, {u"newEmail"_s, u"calendarReminder"_s, u"appLaunch"_s}, read);
    if (name == u"calendarReminder")
        return CalendarReminder{read.integer(payload[u"minutesBefore"])};
    if (name == u"appLaunch")
        return AppLaunch();
    return isGiven(payload[u"fromDomain"]) ? NewEmail{read.text(payload[u"fromDomain"])} : NewEmail();
}

TimeSchedule scheduleFrom(const QJsonValue& json, JsonReader& read)
{
    TimeSchedule schedule{.hour = read.integer(json[u"hour"]), .minute = read.integer(json[u"minute"])};
    for (const QJsonValue day : read.list(json[u"daysOfWeek"]))
        schedule.daysOfWeek << read.integer(day);
    if (isGiven(json[u"repeatInterval"])) {
        const auto name = std::ranges::find(intervalNames, json[u"repeatInterval"].toString());
        read.isValid &= name != intervalNames.end();
        schedule.repeatInterval = RepeatInterval(name - intervalNames.begin());
    }
    return schedule;
}

TriggerType typeFrom(const QJsonValue& json, JsonReader& read)
{
    const auto [name, payload] = caseOf(json, {u"time"_s, u"event"_s}, read);
    if (name == u"time")
        return scheduleFrom(payload[u"_0"], read);
    return eventFrom(payload[u"_0"], read);
}
} // namespace

const AutomationTrigger& AutomationTrigger::calendarPrep()
{
    static const AutomationTrigger trigger{
        .name = qtTrId("triggers.calendarPrep"),
        .triggerType = EventTrigger(CalendarReminder{10}),
        .actionTemplate = {.provider = ActionProviderType::calendar,
                           .actionType = ActionType::read,
                           .reasoning = u"Meeting prep briefing — gather attendee emails and generate agenda"_s}};
    return trigger;
}

QJsonObject AutomationTrigger::toJson() const
{
    return {{u"id"_s, uuidText(id)},
            {u"name"_s, name},
            {u"triggerType"_s, std::visit([](const auto& type) { return jsonOf(type); }, triggerType)},
            {u"actionTemplate"_s, actionTemplate.toJson()},
            {u"isActive"_s, isActive},
            {u"createdAt"_s, ReferenceDate::seconds(createdAt)}};
}

std::optional<AutomationTrigger> AutomationTrigger::fromJson(const QJsonObject& json)
{
    const std::optional<ActionRequest> action = ActionRequest::fromJson(json[u"actionTemplate"].toObject());
    if (!action)
        return {};
    JsonReader read;
    const AutomationTrigger trigger{.id = read.id(json[u"id"]),
                                    .name = read.text(json[u"name"]),
                                    .triggerType = typeFrom(json[u"triggerType"], read),
                                    .actionTemplate = *action,
                                    .isActive = read.flag(json[u"isActive"]),
                                    .createdAt = read.date(json[u"createdAt"])};
    return read.isValid ? std::optional(trigger) : std::nullopt;
}
