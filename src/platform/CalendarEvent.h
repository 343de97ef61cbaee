#pragma once

#include <optional>
#include <QDateTime>
#include <QList>

struct CalendarAttendee
{
    QString name = {};
    QString address = {}; ///< empty when it is no mail address

    bool operator==(const CalendarAttendee&) const = default;
};

/// An appointment, or one occurrence of one that repeats.
struct CalendarEvent
{
    QString id = {};                          ///< the same for all occurrences
    std::optional<QDateTime> occurrence = {}; ///< of a repeating event: the start that its rule gives this one
    QString file = {};

    QString title = {};
    QDateTime start = {};
    QDateTime end = {};
    bool isAllDay = false; ///< it then lasts from local midnight to local midnight
    QString location = {};
    QString notes = {};
    QList<CalendarAttendee> attendees = {};
    QList<QDateTime> reminders = {}; ///< wanted with a new event; else only `Calendar::unheard` reads them

    bool operator==(const CalendarEvent&) const = default;
};
