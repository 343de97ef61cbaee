#include "platform/linux/calendar/IcsFile.h"

#include <algorithm>
#include <libical/ical.h>

namespace {
void collect(icalcomponent* parent, IcsFile& file)
{
    for (icalcomponent* child = icalcomponent_get_first_component(parent, ICAL_ANY_COMPONENT); child;
         child = icalcomponent_get_next_component(parent, ICAL_ANY_COMPONENT)) {
        const icalcomponent_kind kind = icalcomponent_isa(child);
        if (kind == ICAL_VCALENDAR_COMPONENT) { // one of several in the file
            collect(child, file);
        } else if (kind == ICAL_VTIMEZONE_COMPONENT) {
            file.zones.define(child);
        } else if (kind == ICAL_VEVENT_COMPONENT) {
            if (std::optional<IcsEvent> event = IcsEvent::read(child))
                file.events.emplaceBack(std::move(*event)).position = file.componentCount;
            ++file.componentCount;
        }
    }
}

CalendarEvent occurrenceOf(const IcsFile& file, const IcsEvent& event, const IcsTime& start)
{
    const QDateTime begins = file.zones.instant(start);
    const QDateTime ends = file.zones.instant(event.end.at(event.end.wall + start.wall - event.start.wall));
    std::optional<QDateTime> occurrence;
    if (event.recurrenceId)
        occurrence = file.zones.instant(*event.recurrenceId);
    else if (event.repeats())
        occurrence = begins;
    return {.id = event.uid,
            .occurrence = occurrence,
            .file = file.path,
            .title = event.title,
            .start = begins,
            .end = std::max(begins, ends),
            .isAllDay = start.isDate,
            .location = event.location,
            .notes = event.notes,
            .attendees = event.attendees};
}

/// The dates at which a series doesn't take place by itself: those excluded, and those that have their own VEVENT.
QList<IcsTime> gapsIn(const IcsFile& file, const IcsEvent& series)
{
    QList<IcsTime> gaps = series.excludedDates;
    for (const IcsEvent& event : file.events) {
        if (event.recurrenceId && event.uid == series.uid)
            gaps.append(*event.recurrenceId);
    }
    return gaps;
}

bool fallsInto(const IcsTime& start, const IcsTime& gap, const IcsZones& zones)
{
    if (std::abs(start.wall - gap.wall) > 2 * IcsTime::day)
        return false;
    if (gap.isDate)
        return gap.wall <= start.wall && start.wall < gap.wall + IcsTime::day;
    if (gap.zone.isEmpty() || gap.zone == start.zone)
        return gap.wall == start.wall;
    return zones.instant(gap) == zones.instant(start);
}

QList<CalendarEvent> occurrencesOf(const IcsFile& file, const IcsEvent& event, const QDateTime& from,
                                   const QDateTime& to, qsizetype limit)
{
    // Converting between zones takes longer than reading an event, so what is far away is ruled out by its wall time.
    constexpr qint64 margin = 2 * IcsTime::day;
    const qint64 length = std::max<qint64>(0, event.end.wall - event.start.wall);
    if (event.isCancelled || (!event.repeats() && (event.start.wall > to.toSecsSinceEpoch() + margin ||
                                                   event.start.wall + length < from.toSecsSinceEpoch() - margin)))
        return {};

    const IcsTime first = file.zones.like(event.start, from);
    const qint64 endShift = first.wall - file.zones.like(event.end, from).wall; // a flight ends in another zone
    const QList<IcsTime> gaps = event.recurrenceId ? QList<IcsTime>() : gapsIn(file, event);
    QList<CalendarEvent> found;
    for (const IcsTime& start :
         event.startsBetween(first.wall - std::max<qint64>(0, length + endShift), file.zones.like(event.start, to).wall,
                             file.zones, limit + gaps.size() + 2)) {
        if (std::ranges::any_of(gaps, [&](const IcsTime& gap) { return fallsInto(start, gap, file.zones); }))
            continue;
        const CalendarEvent occurrence = occurrenceOf(file, event, start);
        if (occurrence.start < to && (occurrence.end > from || occurrence.start >= from))
            found.append(occurrence);
    }
    return found;
}
} // namespace

std::optional<IcsFile> IcsFile::parse(const QString& path, const QByteArray& text)
{
    IcsFile file{.path = path};
    const QByteArray tail = text.right(256).trimmed().toUpper();
    if (tail.isEmpty() && text.trimmed().isEmpty())
        return file;
    if (!tail.endsWith("END:VCALENDAR"))
        return {};
    const std::unique_ptr<icalcomponent, void (*)(icalcomponent*)> root(icalparser_parse_string(text.constData()),
                                                                        icalcomponent_free);
    if (!root)
        return {};
    collect(root.get(), file);
    return file;
}

QList<CalendarEvent> IcsFile::occurrences(const QDateTime& from, const QDateTime& to, qsizetype limit) const
{
    QList<CalendarEvent> found;
    for (const IcsEvent& event : events)
        found.append(occurrencesOf(*this, event, from, to, limit));
    return found;
}

std::optional<CalendarEvent> IcsFile::current(const CalendarEvent& event) const
{
    const IcsEvent* own = event.occurrence ? exception(event.id, *event.occurrence) : master(event.id);
    if (own)
        return own->isCancelled ? std::nullopt : std::optional(occurrenceOf(*this, *own, own->start));

    const IcsEvent* series = master(event.id);
    if (!series)
        return {};
    const QDateTime start = *event.occurrence;
    for (const CalendarEvent& candidate : occurrencesOf(*this, *series, start, start.addSecs(1), 10'000)) {
        if (candidate.occurrence == start)
            return candidate;
    }
    return {};
}

std::optional<CalendarEvent> IcsFile::find(const QString& id) const
{
    if (const IcsEvent* single = master(id); single && !single->repeats())
        return current({.id = id});

    const QDateTime now = QDateTime::currentDateTimeUtc();
    QList<CalendarEvent> coming;
    for (const IcsEvent& event : events) {
        if (event.uid == id)
            coming.append(occurrencesOf(*this, event, now, now.addYears(10), 1));
    }
    const auto next = std::ranges::min_element(coming, {}, &CalendarEvent::start);
    return next == coming.end() ? std::nullopt : std::optional(*next);
}

const IcsEvent* IcsFile::master(const QString& id) const
{
    const auto found =
        std::ranges::find_if(events, [&](const IcsEvent& event) { return event.uid == id && !event.recurrenceId; });
    return found == events.end() ? nullptr : &*found;
}

const IcsEvent* IcsFile::exception(const QString& id, const QDateTime& occurrence) const
{
    const auto found = std::ranges::find_if(events, [&](const IcsEvent& event) {
        return event.uid == id && event.recurrenceId && zones.instant(*event.recurrenceId) == occurrence;
    });
    return found == events.end() ? nullptr : &*found;
}
