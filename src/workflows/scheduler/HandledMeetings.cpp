/*
 * Handled meetings are filtered in two steps: unhandledAmong() leaves out known occurrences, and
 * claim() decides just before the briefing whether one is still needed.
 */
#include "workflows/scheduler/HandledMeetings.h"

namespace {
constexpr qint64 minRepetitionInterval = 5 * 60; // in seconds
} // namespace

QList<CalendarEvent> HandledMeetings::unhandledAmong(const QList<CalendarEvent>& events, const QDateTime& now)
{
    QList<CalendarEvent> unhandled;
    for (const CalendarEvent& event : events) {
        if (const auto handledMeeting = m_endTimes.find({event.id, event.start}); handledMeeting != m_endTimes.end())
            *handledMeeting = event.end; // the meeting may have been extended
        else
            unhandled << event;
    }
    // Comes after the loop, so that an extended meeting isn't dropped because of its old end.
    m_endTimes.removeIf([&](QMap<Key, QDateTime>::iterator end) { return *end < now; });
    return unhandled;
}

bool HandledMeetings::claim(const CalendarEvent& event)
{
    const Key key{event.id, event.start};
    // If the 9:00 occurrence was handled, the one at 9:05 searches from 9:00 and is covered. A
    // single event only matches its exact start.
    const QDateTime since = event.occurrence ? event.start.addSecs(-minRepetitionInterval) : event.start;
    const auto handledOccurrence = m_endTimes.lowerBound({event.id, since});
    const bool isCovered = handledOccurrence != m_endTimes.end() && handledOccurrence.key() <= key;
    // Covered occurrences are stored too, so in a series at 9:00, 9:05 and 9:10, each covers the
    // next.
    m_endTimes.insert(key, event.end);
    return !isCovered;
}
