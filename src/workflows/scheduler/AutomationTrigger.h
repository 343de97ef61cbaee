#pragma once

#include "actions/ActionRequest.h"
#include "workflows/scheduler/TimeSchedule.h"

#include <variant>

/// Nothing raises this event yet.
struct NewEmail
{
    std::optional<QString> fromDomain = {};

    bool operator==(const NewEmail&) const = default;
};

/// The first active one tells how far ahead the calendar is read.
struct CalendarReminder
{
    int minutesBefore = 0;

    bool operator==(const CalendarReminder&) const = default;
};

/// Nothing raises this event yet.
struct AppLaunch
{
    bool operator==(const AppLaunch&) const = default;
};

using EventTrigger = std::variant<NewEmail, CalendarReminder, AppLaunch>;
using TriggerType = std::variant<TimeSchedule, EventTrigger>;

/// A condition, and the action that is proposed when it is met.
struct AutomationTrigger
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    TriggerType triggerType = {};
    ActionRequest actionTemplate = {};
    bool isActive = true;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();

    /// The one that is built in, for briefings. Its id lasts as long as the process.
    static const AutomationTrigger& calendarPrep();

    /// Null for a trigger of another kind.
    const TimeSchedule* schedule() const { return std::get_if<TimeSchedule>(&triggerType); }
    const CalendarReminder* reminder() const
    {
        return std::get_if<CalendarReminder>(std::get_if<EventTrigger>(&triggerType));
    }

    QJsonObject toJson() const;
    /// Throws a JsonError when a field is missing or mistyped, or when not exactly one kind of condition is named.
    static AutomationTrigger fromJson(const QJsonObject& json);

    bool operator==(const AutomationTrigger&) const = default;
};
