#pragma once

#include "platform/CalendarEvent.h"

#include <QMap>

/// The meetings that already have a briefing. Each is remembered by its ID and start until it's over.
class HandledMeetings
{
public:
    /// Returns the events that haven't been handled yet. Forgets meetings that are over.
    QList<CalendarEvent> unhandledAmong(const QList<CalendarEvent>& events, const QDateTime& now);

    /// Marks the meeting as handled. Returns false if it doesn't need a briefing, because it was already handled, or
    /// because its series repeats every few minutes and the previous occurrence was handled.
    bool claim(const CalendarEvent& event);

private:
    using Key = std::pair<QString, QDateTime>; ///< the event's ID and start

    QMap<Key, QDateTime> m_endTimes;
};
