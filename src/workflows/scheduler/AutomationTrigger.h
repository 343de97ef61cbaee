#pragma once

#include "actions/ActionRequest.h"
#include "workflows/scheduler/TimeSchedule.h"

#include <variant>

/// Not used yet: nothing sends this event.
struct NewEmail
{
    std::optional<QString> fromDomain = {};

    bool operator==(const NewEmail&) const = default;
};

/// The first active trigger of this kind determines how far ahead the calendar is checked.
struct CalendarReminder
{
    int minutesBefore = 0;

    bool operator==(const CalendarReminder&) const = default;
};

/// Not used yet: nothing sends this event.
struct AppLaunch
{
    bool operator==(const AppLaunch&) const = default;
};

using EventTrigger = std::variant<NewEmail, CalendarReminder, AppLaunch>;
using TriggerType = std::variant<TimeSchedule, EventTrigger>;

/// A condition, and the action to propose when it's met.
struct AutomationTrigger
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    TriggerType triggerType = {};
    ActionRequest actionTemplate = {};
    bool isActive = true;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();

    /// The built-in trigger for briefings. Its ID is only valid until Quorin quits.
    static const AutomationTrigger& calendarPrep();

    /// The schedule of a time-based trigger. Null for any other trigger.
    const TimeSchedule* schedule() const { return std::get_if<TimeSchedule>(&triggerType); }
    const CalendarReminder* reminder() const
    {
        return std::get_if<CalendarReminder>(std::get_if<EventTrigger>(&triggerType));
    }

    QJsonObject toJson() const;
    /// Throws a JsonError if a field is missing or has the wrong type, or if there isn't exactly one kind of condition.
    static AutomationTrigger fromJson(const QJsonObject& json);

    bool operator==(const AutomationTrigger&) const = default;
};
