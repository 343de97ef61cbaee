#pragma once

#include "platform/CalendarEvent.h"

#include <QMap>

/// The meetings that have had their briefing, each known by its id and its start until it has ended.
class HandledMeetings
{
public:
    /// Those of the events that aren't handled yet. Forgets the meetings that are over.
    QList<CalendarEvent> newAmong(const QList<CalendarEvent>& events, const QDateTime& now);

    /// Remembers the meeting. False when it needs no briefing: it is known, or its series repeats every few minutes
    /// and the occurrence before it is.
    bool take(const CalendarEvent& event);

private:
    using Key = std::pair<QString, QDateTime>;

    QMap<Key, QDateTime> m_ends;
};
