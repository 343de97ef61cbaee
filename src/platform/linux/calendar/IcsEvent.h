#pragma once

#include "platform/CalendarEvent.h"
#include "platform/linux/calendar/IcsTime.h"

/// What Quorin needs from a VEVENT. It can be a single event, a series, or an occurrence that differs from its series.
struct IcsEvent
{
    qsizetype position = 0; ///< its position among the VEVENTs in the file
    QString uid = {};
    std::optional<IcsTime> recurrenceId = {}; ///< if it replaces an occurrence, that occurrence's original start
    bool isCancelled = false;

    IcsTime start = {};
    IcsTime end = {};
    QByteArrayList rules = {};
    QList<IcsTime> addedDates = {};
    QList<IcsTime> excludedDates = {};

    QList<qint64> reminders = {}; ///< in seconds from the start

    QString title = {};
    QString location = {};
    QString notes = {};
    QList<CalendarAttendee> attendees = {};

    /// Returns nothing if the VEVENT has no start.
    static std::optional<IcsEvent> read(icalcomponent_impl* component);

    bool repeats() const { return !recurrenceId && !(rules.isEmpty() && addedDates.isEmpty()); }

    /// The starts between two wall times, up to `limit`. `excludedDates` are still included. For `steps`, see
    /// `IcsRule::dates`.
    QList<IcsTime> startsBetween(qint64 from, qint64 to, const IcsZones& zones, qsizetype limit, int& steps) const;
};
