/*
 * Writes events as text, both for the user and for a model. The user's texts share the helpers for
 * titles, starts and last days, so they show the same event alike. The model's texts contain just
 * dates in ISO order, with a weekday in the numbered list. All-day events end at the start of the
 * following day, so a day is taken off wherever their end is shown.
 */
#include "actions/calendar/EventText.h"

#include "actions/ActionDate.h"
#include "base/text/Text.h"

using namespace Qt::StringLiterals;

namespace {
QString titleOf(const CalendarEvent& event)
{
    return event.title.isEmpty() ? qtTrId("action.calendar.untitled") : withoutDirectionChanges(event.title);
}

QString startOf(const CalendarEvent& event)
{
    return event.isAllDay ? displayDay(event.start.toLocalTime().date()) : displayDate(event.start);
}

/// Returns the last day of an event that lasts several whole days.
std::optional<QDate> lastDayOf(const CalendarEvent& event)
{
    // An event from 1 May until the start of 4 May gives 3 May. For a single day, the result
    // equals the start, and nothing is returned.
    const QDate lastDay = event.end.toLocalTime().date().addDays(-1);
    return event.isAllDay && lastDay > event.start.toLocalTime().date() ? std::optional(lastDay) : std::nullopt;
}

QStringList linesOf(const CalendarEvent& event, qsizetype number)
{
    QStringList lines{u"**%1.** %2"_s.arg(QString::number(number), titleOf(event)), u"   Start: "_s + startOf(event)};
    if (!event.isAllDay)
        lines << u"   End: "_s + displayDate(event.end);
    else if (const std::optional<QDate> lastDay = lastDayOf(event))
        lines << u"   End: "_s + displayDay(*lastDay);
    if (!event.location.isEmpty())
        lines << u"   Location: "_s + event.location;
    if (!event.notes.isEmpty())
        lines << u"   Notes: "_s + shortened(event.notes, 200, u"...");
    QStringList attendees;
    for (const CalendarAttendee& attendee : event.attendees) {
        // Without a name, the address appears in both places. Without either, both say "unknown".
        const QString address = attendee.address.isEmpty() ? u"unknown"_s : attendee.address;
        attendees << u"%1 <%2>"_s.arg(attendee.name.isEmpty() ? address : attendee.name, address);
    }
    if (!attendees.isEmpty())
        lines << u"   Attendees: "_s + attendees.join(u", ");
    // Remove line breaks. Otherwise, a line from an invitation could look like the next entry, or open a code block
    // that swallows the list.
    for (QString& line : lines)
        line = withoutDirectionChanges(line.replace(u'\n', u' '));
    // The empty string becomes a blank line between entries when formatEvents joins them.
    return lines << QString();
}

QString emptyList(const CalendarListing& listing)
{
    const QString calendars = listing.calendars.isEmpty()
                                  ? qtTrId("calendar.none")
                                  : qtTrId("action.calendar.lookedAt").arg(listing.calendars.join(u", "));
    return qtTrId("action.calendar.noEvents") + u"\n\n"_s + calendars;
}
} // namespace

QString EventText::formatEvents(const CalendarListing& listing)
{
    QStringList lines{listing.events.isEmpty() ? emptyList(listing) : u"**Upcoming Events:**\n"_s};
    // Numbers begin at 1 and follow the order of the listing. times() numbers the same way, so
    // both agree if they get the same events.
    for (qsizetype index = 0; index < listing.events.size(); ++index)
        lines << linesOf(listing.events[index], index + 1);
    if (listing.isTruncated)
        lines << u'\n' + qtTrId("action.calendar.cutShort").arg(listing.events.size());
    // The count covers all unreadable files, but at most five are named.
    if (!listing.unreadableFiles.isEmpty())
        lines << u'\n' + qtTrId("action.calendar.unreadableFiles")
                             .arg(QString::number(listing.unreadableFiles.size()),
                                  listing.unreadableFiles.mid(0, 5).join(u", "));
    if (const std::optional<QString> inaccessibleCalendars = Calendar::accessProblem())
        lines << u'\n' + *inaccessibleCalendars;
    return lines.join(u'\n');
}

QString EventText::title(const CalendarEvent& event)
{
    // simplified() turns line breaks into spaces, which keeps the title in one line. An empty
    // title has already been replaced by then.
    return firstCharacters(titleOf(event).simplified(), 200);
}

QString EventText::description(const CalendarEvent& event)
{
    QString time = startOf(event);
    if (event.occurrence)
        time += u'\n' + qtTrId("action.calendar.thisOccurrence");
    return title(event) + u'\n' + time;
}

QString EventText::line(const CalendarEvent& event)
{
    const std::optional<QDate> lastDay = lastDayOf(event);
    return title(event) + u", "_s + startOf(event) + (lastDay ? u" – "_s + displayDay(*lastDay) : QString());
}

QString EventText::reminders(const QList<QDateTime>& reminders)
{
    // Read once, so that all reminders are compared with the same moment.
    const QDateTime now = QDateTime::currentDateTimeUtc();
    QString lines;
    for (const QDateTime& reminder : reminders) {
        // If a reminder is already late when a calendar program gets it, most programs never show it.
        const QString text =
            reminder < now ? qtTrId("action.calendar.reminderIsLate") : qtTrId("action.calendar.reminds");
        lines += u'\n' + text.arg(displayDate(reminder));
    }
    return lines;
}

QString EventText::times(const QList<CalendarEvent>& events)
{
    constexpr qsizetype maxEvents = 50; // limited because the model reads it again with every later question
    QStringList times;
    // first() must not be asked for more events than there are, hence the minimum.
    for (const CalendarEvent& event : events.first(std::min(events.size(), maxEvents))) {
        const QString form = event.isAllDay ? u"ddd yyyy-MM-dd"_s : u"ddd yyyy-MM-dd'T'HH:mm"_s;
        // The C locale gives English weekdays whatever the user's language is: "1: Mon
        // 2026-05-04T10:00". The weekday helps to match words such as "the one on Monday".
        times << u"%1: "_s.arg(times.size() + 1) + QLocale::c().toString(event.start.toLocalTime(), form);
    }
    return times.isEmpty() ? QString() : u"They begin at "_s + times.join(u", ") + u'.';
}

QString EventText::dates(const CalendarEvent& event)
{
    const QString form = event.isAllDay ? u"yyyy-MM-dd"_s : u"yyyy-MM-dd'T'HH:mm"_s;
    // Gives the last day itself, as EventRequest expects it in "endDate". An all-day event from 1
    // May until the start of 4 May gives 2026-05-01 and 2026-05-03.
    const QDateTime end = event.end.toLocalTime().addDays(event.isAllDay ? -1 : 0);
    return u"startDate %1 and endDate %2."_s.arg(event.start.toLocalTime().toString(form), end.toString(form));
}
