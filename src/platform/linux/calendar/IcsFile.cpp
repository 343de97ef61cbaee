/*
 * Parses a calendar into a list of events, and finds the occurrences and reminders in a range, or
 * the present state of one event. `parse` sorts the events by UID, and lookups of a series with
 * its exceptions depend on that order. To expand a series, `occurrencesOf` searches by wall time,
 * leaves out the gaps, converts the rest to instants, and then checks the range exactly. Each
 * query shares one `steps` counter among all the events it expands.
 */
#include "platform/linux/calendar/IcsFile.h"

#include "platform/linux/calendar/IcsRule.h"

#include <algorithm>
#include <libical/ical.h>

namespace {
/// Gives libical's parser the next line, or as much of it as fits. libical's own function searches for the end of the
/// line again for each piece, which takes minutes if a line contains a picture.
char* readLine(char* piece, size_t size, void* unreadText)
{
    QByteArrayView& text = *static_cast<QByteArrayView*>(unreadText);
    if (text.isEmpty())
        return nullptr;
    // One byte stays free for the terminating null.
    const QByteArrayView room = text.first(std::min(text.size(), qsizetype(size) - 1));
    // If there's no line end, `indexOf` returns -1 and the line is empty. Then the whole piece is
    // copied, and the next call continues in the same line.
    const QByteArrayView line = room.first(room.indexOf('\n') + 1);
    const QByteArrayView copied = line.isEmpty() ? room : line;
    *std::ranges::copy(copied, piece).out = '\0';
    // `text` refers to the caller's view, so this is how the position is kept between calls.
    text = text.sliced(copied.size());
    return piece;
}

void collectEvents(icalcomponent* parent, IcsFile& file, int& steps)
{
    for (icalcomponent* child = icalcomponent_get_first_component(parent, ICAL_ANY_COMPONENT); child;
         child = icalcomponent_get_next_component(parent, ICAL_ANY_COMPONENT)) {
        const icalcomponent_kind kind = icalcomponent_isa(child);
        if (kind == ICAL_VCALENDAR_COMPONENT) { // one of several calendars in the file
            collectEvents(child, file, steps);
        } else if (kind == ICAL_VTIMEZONE_COMPONENT) {
            // Events only store the name of their zone, so a zone may be defined after the events
            // that use it.
            file.zones.define(child, steps);
        } else if (kind == ICAL_VEVENT_COMPONENT) {
            if (std::optional<IcsEvent> event = IcsEvent::read(child))
                file.events.emplaceBack(std::move(*event)).position = file.componentCount;
            // VEVENTs without a start count too, because `IcsEditor` finds the lines by position.
            // If the second of three has no start, the others get the positions 0 and 2.
            ++file.componentCount;
        }
    }
}

CalendarEvent occurrenceOf(const IcsFile& file, const IcsEvent& event, const IcsTime& start)
{
    const QDateTime begins = file.zones.instant(start);
    // The end moves by the same wall time as the start, in its own zone. A meeting from 10:00 to
    // 11:00 still ends at 11:00 after the clocks change.
    const QDateTime ends = file.zones.instant(event.end.at(event.end.wall + start.wall - event.start.wall));
    // Identifies the occurrence within its series. An exception keeps its original start here,
    // even if it has moved. A single event has none.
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

/// The VEVENTs of a single event or a series.
auto eventsWith(const QString& uid, const IcsFile& file)
{
    // A binary search, which needs the order that `parse` creates.
    return std::ranges::equal_range(file.events, uid, {}, &IcsEvent::uid);
}

/// The dates that are missing from a series: excluded ones, and those with their own VEVENT.
QList<IcsTime> gapsIn(const IcsFile& file, const IcsEvent& series)
{
    QList<IcsTime> gaps = series.excludedDates;
    // Cancelled exceptions count as well. They leave a gap that nothing fills, because
    // `occurrencesOf` skips them.
    for (const IcsEvent& event : eventsWith(series.uid, file)) {
        if (event.recurrenceId)
            gaps.append(*event.recurrenceId);
    }
    return gaps;
}

bool isInGap(const IcsTime& start, const IcsTime& gap, const IcsZones& zones)
{
    // Clocks around the world differ by little more than a day, so larger distances can be ruled
    // out without converting time zones.
    if (std::abs(start.wall - gap.wall) > 2 * IcsTime::secondsPerDay)
        return false;
    // A gap without a time covers its whole day: March 10 also removes a start at 18:00 on that
    // day.
    if (gap.isDate)
        return gap.wall <= start.wall && start.wall < gap.wall + IcsTime::secondsPerDay;
    if (gap.zone.isEmpty() || gap.zone == start.zone)
        return gap.wall == start.wall;
    // The same moment can be written in different zones: a gap at 08:00 UTC matches a start at
    // 9:00 in Berlin in winter.
    return zones.instant(gap) == zones.instant(start);
}

/// The series' starts between two wall times, without its gaps.
QList<IcsTime> startsOf(const IcsFile& file, const IcsEvent& series, qint64 from, qint64 to, qsizetype limit,
                        int& steps)
{
    const QList<IcsTime> gaps = gapsIn(file, series);
    // Gaps are removed only afterwards, so more starts are requested: up to 6 for a limit of 1 and
    // 3 gaps. The result can therefore be longer than `limit`.
    QList<IcsTime> starts = series.startsBetween(from, to, file.zones, limit + gaps.size() + 2, steps);
    starts.removeIf([&](const IcsTime& start) {
        return std::ranges::any_of(gaps, [&](const IcsTime& gap) { return isInGap(start, gap, file.zones); });
    });
    return starts;
}

QList<CalendarEvent> occurrencesOf(const IcsFile& file, const IcsEvent& event, const QDateTime& from,
                                   const QDateTime& to, qsizetype limit, int& steps)
{
    // Converting time zones takes longer than reading an event, so first rule out distant events by their wall time.
    constexpr qint64 margin = 2 * IcsTime::secondsPerDay;
    const qint64 length = std::max<qint64>(0, event.end.wall - event.start.wall);
    const bool isOutOfRange = event.start.wall > to.toSecsSinceEpoch() + margin ||
                              event.start.wall + length < from.toSecsSinceEpoch() - margin;
    // A series can't be ruled out by its first start, because it may still repeat in the range.
    if (event.isCancelled || (isOutOfRange && !event.repeats()))
        return {};

    QList<CalendarEvent> occurrences;
    if (event.recurrenceId) {
        occurrences.append(occurrenceOf(file, event, event.start));
    } else {
        const qint64 first = file.zones.inZoneOf(event.start, from).wall;
        const qint64 last = file.zones.inZoneOf(event.start, to).wall;
        const qint64 endShift = first - file.zones.inZoneOf(event.end, from).wall; // a flight ends in another time zone
        // Begins early enough to include an occurrence that is still running at `from`. A flight
        // that leaves Paris at 10:00 and lands in New York at 12:00 has a `length` of 2 hours and
        // usually an `endShift` of 6, so the search goes back 8 hours.
        for (const IcsTime& start :
             startsOf(file, event, first - std::max<qint64>(0, length + endShift), last, limit, steps))
            occurrences.append(occurrenceOf(file, event, start));
    }
    occurrences.removeIf([&](const CalendarEvent& candidate) {
        // An event that ends exactly at `from` is left out, but one without a length that starts
        // at `from` is kept. `to` is exclusive.
        return candidate.start >= to || (candidate.end <= from && candidate.start < from);
    });
    return occurrences;
}
} // namespace

std::optional<IcsFile> IcsFile::parse(const QString& path, const QByteArray& text)
{
    IcsFile file{.path = path};
    // Checking only the tail avoids converting a large file to upper case. A text that was cut off
    // has no END:VCALENDAR there, and is rejected instead of being read in part.
    const QByteArray tail = text.right(256).trimmed().toUpper();
    if (tail.isEmpty() && text.trimmed().isEmpty())
        return file;
    if (!tail.endsWith("END:VCALENDAR"))
        return {};
    // `readLine` splits at line feeds, so a text that has only carriage returns is converted
    // first.
    const QByteArray lines = text.contains('\n') ? text : QByteArray(text).replace('\r', '\n');
    QByteArrayView unreadText(lines.constData()); // stops at a null byte
    const std::unique_ptr<icalparser, void (*)(icalparser*)> parser(icalparser_new(), icalparser_free);
    icalparser_set_gen_data(parser.get(), &unreadText);
    const std::unique_ptr<icalcomponent, void (*)(icalcomponent*)> root(icalparser_parse(parser.get(), readLine),
                                                                        icalcomponent_free);
    if (!root)
        return {};
    int steps = IcsRule::maxSteps;
    collectEvents(root.get(), file, steps);
    // Sorting by position within a UID makes `master` and `exception` pick the first match in the
    // file.
    std::ranges::sort(file.events, {}, [](const IcsEvent& event) { return std::tie(event.uid, event.position); });
    return file;
}

QList<CalendarEvent> IcsFile::occurrences(const QDateTime& from, const QDateTime& to, qsizetype limit) const
{
    QList<CalendarEvent> occurrences;
    int steps = IcsRule::maxSteps;
    // The results follow the order of the UIDs, not of time, and `limit` applies to each event
    // separately.
    for (const IcsEvent& event : events)
        occurrences.append(occurrencesOf(*this, event, from, to, limit, steps));
    return occurrences;
}

QList<CalendarEvent> IcsFile::reminders(const QDateTime& from, const QDateTime& to) const
{
    constexpr qsizetype maxPerSeries = 1'000;
    QList<CalendarEvent> occurrences;
    int steps = IcsRule::maxSteps;
    for (const IcsEvent& event : events) {
        for (const qint64 reminder : event.reminders) {
            // For a reminder 900 seconds before the start, events have to start 900 seconds after
            // the range of reminders. The extra second is needed because `occurrencesOf` excludes
            // its upper limit, but a reminder exactly at `to` counts.
            for (CalendarEvent candidate :
                 occurrencesOf(*this, event, from.addSecs(-reminder), to.addSecs(1 - reminder), maxPerSeries, steps)) {
                candidate.reminders = {candidate.start.addSecs(reminder)};
                // Excluding `from` and including `to` means that a reminder on the border of two
                // adjoining ranges is found once.
                if (from < candidate.reminders.first() && candidate.reminders.first() <= to)
                    occurrences.append(candidate);
            }
        }
    }
    return occurrences;
}

std::optional<CalendarEvent> IcsFile::current(const CalendarEvent& event) const
{
    const IcsEvent* vevent = event.occurrence ? exception(event.id, *event.occurrence) : master(event.id);
    if (vevent)
        return vevent->isCancelled ? std::nullopt : std::optional(occurrenceOf(*this, *vevent, vevent->start));

    const IcsEvent* series = master(event.id);
    if (!series)
        return {};
    // There is a value here: without one, `vevent` and `series` would be the same lookup, and the
    // method would have returned above.
    const QDateTime start = *event.occurrence;
    int steps = IcsRule::maxSteps;
    // The short range can also contain earlier occurrences that are still running, so each
    // candidate is compared.
    for (const CalendarEvent& candidate : occurrencesOf(*this, *series, start, start.addSecs(1), 10'000, steps)) {
        if (candidate.occurrence == event.occurrence)
            return candidate;
    }
    return {};
}

std::optional<CalendarEvent> IcsFile::find(const QString& id) const
{
    // A single event is found even if it's over. For a series, the result is the occurrence that
    // is running or comes next within ten years.
    if (const IcsEvent* single = master(id); single && !single->repeats())
        return current({.id = id});

    const QDateTime now = QDateTime::currentDateTimeUtc();
    QList<CalendarEvent> upcoming;
    int steps = IcsRule::maxSteps;
    for (const IcsEvent& event : eventsWith(id, *this))
        upcoming.append(occurrencesOf(*this, event, now, now.addYears(10), 1, steps));
    // The series and its exceptions are expanded separately, so the earliest has to be chosen
    // among them.
    const auto nextEvent = std::ranges::min_element(upcoming, {}, &CalendarEvent::start);
    return nextEvent == upcoming.end() ? std::nullopt : std::optional(*nextEvent);
}

const IcsEvent* IcsFile::master(const QString& id) const
{
    const auto candidates = eventsWith(id, *this);
    const auto found = std::ranges::find_if(candidates, [](const IcsEvent& event) { return !event.recurrenceId; });
    // The pointer leads into `events`, and is valid as long as that list doesn't change.
    return found == candidates.end() ? nullptr : &*found;
}

const IcsEvent* IcsFile::exception(const QString& id, const QDateTime& occurrence) const
{
    const auto candidates = eventsWith(id, *this);
    const auto found = std::ranges::find_if(candidates, [&](const IcsEvent& event) {
        // Comparing instants also finds a RECURRENCE-ID that is written in another time zone than
        // the series.
        return event.recurrenceId && zones.instant(*event.recurrenceId) == occurrence;
    });
    return found == candidates.end() ? nullptr : &*found;
}
