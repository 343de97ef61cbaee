#include "workflows/scheduler/HandledMeetings.h"

namespace {
constexpr qint64 minRepetitionInterval = 5 * 60; // in seconds
} // namespace

QList<CalendarEvent> HandledMeetings::unhandledAmong(const QList<CalendarEvent>& events, const QDateTime& now)
{
    QList<CalendarEvent> unhandled;
    for (const CalendarEvent& event : events) {
        if (const auto known = m_ends.find({event.id, event.start}); known != m_ends.end())
            *known = event.end; // the meeting may have been extended
        else
            unhandled << event;
    }
    m_ends.removeIf([&](QMap<Key, QDateTime>::iterator end) { return *end < now; });
    return unhandled;
}

bool HandledMeetings::take(const CalendarEvent& event)
{
    const Key key{event.id, event.start};
    const QDateTime since = event.occurrence ? event.start.addSecs(-minRepetitionInterval) : event.start;
    const auto near = m_ends.lowerBound({event.id, since});
    const bool isCovered = near != m_ends.end() && near.key() <= key;
    m_ends.insert(key, event.end);
    return !isCovered;
}
