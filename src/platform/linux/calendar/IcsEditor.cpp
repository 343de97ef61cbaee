/*
 * Edits a calendar through two views of the same text: `m_file` holds the parsed events and
 * answers questions about them, while `m_text` holds the lines that are changed and written back.
 * An event's `position` links the two. The constructor reads and checks the file, then `add`,
 * `change`, or `remove` alters the lines, and nothing reaches the source before `save`. An edit
 * doesn't update `m_file`, so lookups keep describing the file as it was read.
 */
#include "platform/linux/calendar/IcsEditor.h"

#include "base/Error.h"

#include <algorithm>
#include <libical/ical.h>

namespace {
constexpr char emptyCalendar[] = "BEGIN:VCALENDAR\r\nVERSION:2.0\r\nPRODID:-//Quorin//EN\r\nEND:VCALENDAR\r\n";

// Lets the constructor's initializer list stop with an Error if a parser returns nothing.
template <typename T> T orThrowDamaged(std::optional<T> read, const QString& path)
{
    if (!read)
        throw Error(qtTrId("calendar.damaged").arg(path));
    return std::move(*read);
}

void checkOrder(const QDateTime& start, const QDateTime& end)
{
    // An event may end at the moment it starts.
    if (end < start)
        throw Error(qtTrId("calendar.endBeforeStart"));
}

QByteArray triggerAt(int seconds)
{
    // Negative seconds lie before the start: -900 becomes `-PT15M`.
    return icaldurationtype_as_ical_string(icaldurationtype_from_int(seconds));
}

/// Makes an all-day event start at a certain hour. Reminders on the same day move to the event's start, and those on
/// earlier days keep their time.
void delayStart(IcsText& event, int seconds)
{
    for (IcsText* alarm : event.components("VALARM")) {
        const icaldurationtype trigger = icaldurationtype_from_string(alarm->value("TRIGGER").constData());
        if (icaldurationtype_is_bad_duration(trigger)) // the reminder has a fixed date
            continue;
        const int offset = icaldurationtype_as_int(trigger);
        // If the event now starts at 10:00, `seconds` is 36000. A reminder at 9:00 on the day
        // before had the offset -54000 and gets -90000, which is still 9:00. One at 9:00 on the
        // same day had 32400 and gets 0.
        alarm->setProperty("TRIGGER", ':' + triggerAt(offset < 0 ? offset - seconds : 0));
    }
}

/// Adds reminders at these times. The calendar program will show the title.
void addAlarms(IcsText& event, const QDateTime& start, const QList<QDateTime>& reminders, const QString& title)
{
    for (const QDateTime& reminder : reminders) {
        // Use the same form as other programs, because the event may already have the same reminder.
        const QByteArray trigger = triggerAt(int(start.secsTo(reminder)));
        const auto isSame = [&](const IcsText* alarm) {
            return alarm->value("ACTION") == "DISPLAY" && alarm->value("TRIGGER") == trigger;
        };
        // The alarms are looked up again for each reminder, so a time that's listed twice is added
        // once.
        if (std::ranges::any_of(event.components("VALARM"), isSame))
            continue;
        IcsText alarm("VALARM");
        alarm.setProperty("ACTION", ":DISPLAY");
        alarm.setProperty("TRIGGER", ':' + trigger);
        alarm.setText("DESCRIPTION", title);
        event.add(alarm);
    }
}

/// Other programs use these properties to find the newer of two versions.
void markAsChanged(IcsText& event)
{
    const QByteArray now = IcsTime::utc(QDateTime::currentDateTimeUtc()).toText();
    // A SEQUENCE that isn't a number counts as 0, so it becomes 1.
    event.setProperty("SEQUENCE", ':' + QByteArray::number(event.value("SEQUENCE").toLongLong() + 1));
    event.setProperty("DTSTAMP", now);
    event.setProperty("LAST-MODIFIED", now);
}
} // namespace

// The members are initialized in the order of their declaration, and later ones use earlier ones.
// A blank file gives an `m_file` without events, but `m_text` gets an empty calendar, so that
// `add` has a VCALENDAR to put the event in.
IcsEditor::IcsEditor(const QString& path)
    : m_source(IcsSource::at(path)), m_originalText(m_source->read()),
      m_file(orThrowDamaged(IcsFile::parse(path, m_originalText), path)),
      m_text(orThrowDamaged(IcsText::parse(m_originalText.trimmed().isEmpty() ? emptyCalendar : m_originalText), path))
{
    if (m_source->isReadOnly())
        throw Error(qtTrId("calendar.readOnly").arg(path));
    // Events are found in the text by their position, so `m_text` and `m_file` have to contain the same number of them.
    if (m_text.components("VEVENT").size() != m_file.componentCount || m_text.components("VCALENDAR").isEmpty())
        throw Error(qtTrId("calendar.damaged").arg(path));
}

void IcsEditor::add(const CalendarEvent& event, const std::optional<IcsText>& removed)
{
    checkOrder(event.start, event.end);
    IcsText text = removed.value_or(IcsText("VEVENT"));
    text.setText("UID", event.id);
    if (removed)
        markAsChanged(text);
    else
        text.setProperty("DTSTAMP", IcsTime::utc(QDateTime::currentDateTimeUtc()).toText());
    // A restored occurrence becomes an event of its own, so it must not refer to its old series.
    // DURATION can't stand beside the DTEND written below.
    for (const char* name : {"RECURRENCE-ID", "DURATION"})
        text.removeProperty(name);
    const IcsTime clock{.isDate = event.isAllDay, .zone = event.isAllDay ? "" : "UTC"};
    text.setProperty("DTSTART", m_file.zones.inZoneOf(clock, event.start).toText());
    text.setProperty("DTEND", m_file.zones.inZoneOf(clock, event.end).toText());
    text.setText("SUMMARY", event.title);
    text.setText("LOCATION", event.location);
    text.setText("DESCRIPTION", event.notes);
    addAlarms(text, event.start, event.reminders, event.title);
    m_text.components("VCALENDAR").last()->add(text);
}

void IcsEditor::change(const CalendarEvent& event, const CalendarChange& change)
{
    checkEditable(event);
    const IcsEvent* vevent = event.occurrence ? m_file.exception(event.id, *event.occurrence) : m_file.master(event.id);
    // The event has its own VEVENT, which is edited in place. Its time lines stay untouched unless
    // a time changes.
    if (vevent)
        return apply(change, event, *vevent, textOf(*vevent), change.start || change.end);

    // Separate this occurrence from its series: start with a copy of the series, without the properties that make it
    // repeat.
    const IcsEvent& series = *m_file.master(event.id);
    // `IcsEvent::read` makes up a missing UID. It has to be in the lines before they are copied,
    // or the new VEVENT wouldn't belong to the series.
    if (textOf(series).value("UID").isEmpty())
        textOf(series).setText("UID", series.uid);
    IcsText occurrence = singleOccurrence(event);
    // This is the original start, even if the change moves the occurrence. If the one at 9:00
    // moves to 11:00, RECURRENCE-ID says 9:00 and DTSTART says 11:00.
    occurrence.setProperty("RECURRENCE-ID", m_file.zones.inZoneOf(series.start, *event.occurrence).toText());
    apply(change, event, series, occurrence, true);
    m_text.components("VCALENDAR").last()->add(occurrence);
}

void IcsEditor::apply(const CalendarChange& change, const CalendarEvent& event, const IcsEvent& source, IcsText& text,
                      bool writesTimes) const
{
    const QDateTime start = change.start.value_or(event.start);
    if (writesTimes) {
        const QDateTime end = change.end.value_or(event.end);
        checkOrder(start, end);
        IcsTime newStart = m_file.zones.inZoneOf(source.start, start);
        IcsTime newEnd = m_file.zones.inZoneOf(source.end, end);
        const bool areWholeDays =
            newStart.wall % IcsTime::secondsPerDay == 0 && newEnd.wall % IcsTime::secondsPerDay == 0 && start < end;
        // Plain dates can only express a span from one midnight to a later one. An all-day event
        // that moves to 10:00 is therefore written in UTC.
        if ((newStart.isDate || newEnd.isDate) && !areWholeDays) {
            newStart = IcsTime::utc(start);
            newEnd = IcsTime::utc(end);
            // This has to happen before `addAlarms`, whose reminders are already relative to the
            // new start.
            delayStart(text, QTime(0, 0).secsTo(start.toLocalTime().time()));
        }
        text.setProperty("DTSTART", newStart.toText());
        text.setProperty("DTEND", newEnd.toText());
        text.removeProperty("DURATION");
    }
    if (change.title)
        text.setText("SUMMARY", *change.title);
    if (change.location)
        text.setText("LOCATION", *change.location);
    if (change.notes)
        text.setText("DESCRIPTION", *change.notes);
    addAlarms(text, start, change.reminders, change.title.value_or(event.title));
    markAsChanged(text);
}

IcsText IcsEditor::singleOccurrence(const CalendarEvent& event)
{
    const IcsEvent* vevent = event.occurrence ? m_file.exception(event.id, *event.occurrence) : m_file.master(event.id);
    // Without its own VEVENT, an occurrence gets a copy of the series, including the DTSTART of
    // the series. The right times have to be written before the copy is used as an event.
    IcsText text = textOf(vevent ? *vevent : *m_file.master(event.id));
    for (const char* name : {"RRULE", "RDATE", "EXRULE", "EXDATE"})
        text.removeProperty(name);
    return text;
}

IcsText IcsEditor::remove(const CalendarEvent& event)
{
    checkEditable(event);
    const IcsText removed = singleOccurrence(event);
    const IcsEvent* master = m_file.master(event.id);
    if (event.occurrence && master) {
        // Otherwise, the series would show the occurrence at its original time again.
        textOf(*master).addProperty("EXDATE", m_file.zones.inZoneOf(master->start, *event.occurrence).toText());
        markAsChanged(textOf(*master));
    }
    // An occurrence without its own VEVENT needs only the EXDATE. Removing a VEVENT shifts the
    // positions of those after it, so `textOf` can't be relied on afterwards.
    if (const IcsEvent* vevent = event.occurrence ? m_file.exception(event.id, *event.occurrence) : master)
        m_text.remove(&textOf(*vevent));
    return removed;
}

void IcsEditor::save(bool removesEmptyFile)
{
    if (m_source->read() != m_originalText)
        throw Error(qtTrId("calendar.changedMeanwhile"));
    const bool shouldDelete = removesEmptyFile && !m_text.hasContent();
    m_source->write(m_originalText, shouldDelete ? QByteArray() : m_text.toBytes());
}

void IcsEditor::checkEditable(const CalendarEvent& event) const
{
    // An event that is gone or cancelled gives an empty optional, which counts as different too.
    if (m_file.current(event) != event)
        throw Error(qtTrId("calendar.changedMeanwhile"));
}

IcsText& IcsEditor::textOf(const IcsEvent& event)
{
    return *m_text.components("VEVENT").at(event.position);
}
