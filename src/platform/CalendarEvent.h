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

/// An appointment, or a single occurrence of a repeating one.
struct CalendarEvent
{
    QString id = {};                          ///< the same for all occurrences
    std::optional<QDateTime> occurrence = {}; ///< for a repeating event, the start according to its rule
    QString file = {};                        ///< the path of the calendar file that contains the event

    QString title = {};
    QDateTime start = {};
    QDateTime end = {};
    bool isAllDay = false; ///< it lasts from midnight to midnight, local time
    QString location = {};
    QString notes = {};
    QList<CalendarAttendee> attendees = {};
    QList<QDateTime> reminders = {}; ///< for new events; otherwise, only `Calendar::unshownReminders` sets them

    bool operator==(const CalendarEvent&) const = default;
};
