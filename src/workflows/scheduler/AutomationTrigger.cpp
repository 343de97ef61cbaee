/*
 * Converts triggers to JSON and back, and provides the built-in trigger for meetings. When
 * writing, std::visit picks the jsonOf() overload for the current case, and each level of the
 * variant adds a level of nesting. Reading goes down the same levels: caseOf() finds the case's
 * name, and the functions ending in "From" build its value. A change to a name or level on one
 * side needs the same change on the other.
 */
#include "workflows/scheduler/AutomationTrigger.h"

#include "base/EnumTable.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
// jsonOf() uses the enum's value as an index into this table. The names are part of the stored
// format, so renaming one makes existing data unreadable.
constexpr auto intervalNames = enumTable<RepeatInterval, QStringView>({
    {RepeatInterval::daily, u"daily"},
    {RepeatInterval::weekly, u"weekly"},
    {RepeatInterval::custom, u"custom"},
});

// A variant is stored as an object with a single key, the name of its case. The value has the case's fields by name. If
// there's only one field without a name, it's called "_0".

QJsonObject jsonOf(const NewEmail& event)
{
    // Without a domain, the key is left out instead of being null. eventFrom() then reads it as
    // absent.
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
    // For a reminder 10 minutes ahead, the result is
    // {"event":{"_0":{"calendarReminder":{"minutesBefore":10}}}}.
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

/// Returns the only one of these names that the object has, and its value.
std::pair<QString, JsonReader> caseOf(const JsonReader& read, QStringList names)
{
    // Only names that are present remain. An object with both "time" and "event" leaves two, and
    // one with an unknown case leaves none. Both are refused, which has to throw, because first()
    // needs an entry.
    names.removeIf([&](const QString& name) { return !read.has(name); });
    if (names.size() != 1)
        JsonReader::refuse(u"triggerType");
    return {names.first(), read.object(names.first())};
}

EventTrigger eventFrom(const JsonReader& read)
{
    const auto [name, payload] = caseOf(read, {u"newEmail"_s, u"calendarReminder"_s, u"appLaunch"_s});
    if (name == u"calendarReminder")
        return CalendarReminder{payload.integer<int>(u"minutesBefore")};
    if (name == u"appLaunch")
        return AppLaunch();
    return NewEmail{payload.ifPresent(&JsonReader::text, u"fromDomain")};
}

TimeSchedule scheduleFrom(const JsonReader& read)
{
    // The range isn't checked here. An hour of 25 can be loaded, but nextFireDate() finds no valid
    // time for it, so the trigger never fires.
    TimeSchedule schedule{.hour = read.integer<int>(u"hour"), .minute = read.integer<int>(u"minute")};
    for (const QJsonValue day : read.list(u"daysOfWeek")) {
        // Without this check, toInt() would turn text or a fraction into 0, a day that never
        // matches.
        if (!Json::isInteger(day))
            JsonReader::refuse(u"daysOfWeek");
        schedule.daysOfWeek << day.toInt();
    }
    if (read.has(u"repeatInterval"))
        schedule.repeatInterval = read.enumValue<RepeatInterval>(u"repeatInterval", intervalNames);
    return schedule;
}

TriggerType typeFrom(const JsonReader& read)
{
    const auto [name, payload] = caseOf(read, {u"time"_s, u"event"_s});
    if (name == u"time")
        return scheduleFrom(payload.object(u"_0"));
    return eventFrom(payload.object(u"_0"));
}
} // namespace

const AutomationTrigger& AutomationTrigger::calendarPrep()
{
    // Created on the first call, and then the same object every time. The scheduler depends on
    // this, as it recognizes the trigger by its random ID. The name is also translated only once,
    // so translations must be loaded before the first call.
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

AutomationTrigger AutomationTrigger::fromJson(const QJsonObject& json)
{
    const JsonReader read(json);
    return {.id = read.id(u"id"),
            .name = read.text(u"name"),
            .triggerType = typeFrom(read.object(u"triggerType")),
            .actionTemplate = ActionRequest::fromJson(read.object(u"actionTemplate")),
            .isActive = read.flag(u"isActive"),
            .createdAt = read.date(u"createdAt")};
}
