#pragma once

#include "platform/CalendarEvent.h"
#include "platform/linux/calendar/IcsTime.h"

/// What Quorin reads of one VEVENT: a single event, a series, or an occurrence that departs from its series.
struct IcsEvent
{
    qsizetype position = 0; ///< among the VEVENTs of its file
    QString uid = {};
    std::optional<IcsTime> recurrenceId = {};
    bool changesFollowing = false; ///< what this occurrence changes holds for the later ones too
    bool isCancelled = false;

    IcsTime start = {};
    IcsTime end = {};
    QByteArrayList rules = {};
    QByteArrayList exclusionRules = {};
    QList<IcsTime> addedDates = {};
    QList<IcsTime> excludedDates = {};

    QList<qint64> reminders = {}; ///< in seconds from the start

    QString title = {};
    QString location = {};
    QString notes = {};
    QList<CalendarAttendee> attendees = {};

    /// Nothing for a VEVENT without a start.
    static std::optional<IcsEvent> read(icalcomponent_impl* component);

    bool repeats() const { return !recurrenceId && !(rules.isEmpty() && addedDates.isEmpty()); }

    /// The starts that it has between two wall times, `excludedDates` not yet applied; the first `limit`.
    /// For `steps` see `IcsRule::dates`.
    QList<IcsTime> startsBetween(qint64 from, qint64 to, const IcsZones& zones, qsizetype limit, int& steps) const;
};
