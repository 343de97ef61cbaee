#pragma once

#include <optional>
#include <QDateTime>
#include <QList>

struct CalendarAttendee
{
    QString name = {};
    QString address = {}; ///< empty if it isn't an email address

    bool operator==(const CalendarAttendee&) const = default;
};

/// An appointment, or one occurrence of one that repeats.
struct CalendarEvent
{
    QString id = {};                          ///< the same for all occurrences
    std::optional<QDateTime> occurrence = {}; ///< if it repeats: this one's start by the rule
    QString file = {};

    QString title = {};
    QDateTime start = {};
    QDateTime end = {};
    bool isAllDay = false; ///< it lasts from midnight to midnight, local time
    QString location = {};
    QString notes = {};
    QList<CalendarAttendee> attendees = {};
    QList<QDateTime> reminders = {}; ///< for new events; otherwise, only `Calendar::unheard` sets them

    bool operator==(const CalendarEvent&) const = default;
};
