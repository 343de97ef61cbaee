/*
 * Turns a calendar event and the attendees' emails into text for the model, the chat and the
 * notification. `meetingData` writes the Markdown, and `prompt` puts it into a template. Because
 * these are two steps, the caller can also show the bare data if the model gives no answer. The
 * functions keep no state and share `title`, so a meeting has the same name everywhere.
 */
#include "workflows/briefing/BriefingText.h"

#include "base/text/MarkdownEscapes.h"
#include "base/text/Text.h"
#include "base/text/TextTemplate.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
// The limits for text from an invitation, in characters.
constexpr qsizetype maxLineLength = 500;
constexpr qsizetype maxNotesLength = 8'000;

QString startTime(const CalendarEvent& event)
{
    const QLocale locale;
    // Converted before the date and the time are taken apart, because an event stored in another
    // time zone may fall on a different day there.
    const QDateTime start = event.start.toLocalTime();
    return locale.toString(start.date(), qtTrId("meetingPrep.dateFormat")) + u", "_s +
           locale.toString(start.time(), QLocale::ShortFormat);
}
} // namespace

QString BriefingText::title(const CalendarEvent& event)
{
    return event.title.isEmpty() ? qtTrId("meetingPrep.untitled") : shortened(event.title, maxLineLength);
}

QStringList BriefingText::extractAttendeeEmails(const CalendarEvent& event)
{
    QStringList addresses;
    for (const CalendarAttendee& attendee : event.attendees) {
        if (!attendee.address.trimmed().isEmpty())
            addresses << attendee.address;
    }
    return addresses;
}

QString BriefingText::meetingData(const CalendarEvent& event, const QList<Thread>& threads)
{
    const std::pair<QStringView, QString> facts[] = {
        {u"Title", title(event)},
        {u"Time", startTime(event)},
        {u"Location", shortened(event.location, maxLineLength)},
        {u"Attendees", extractAttendeeEmails(event).join(u", ")},
        {u"Notes", shortened(event.notes, maxNotesLength)},
    };
    QString data = u"## Meeting Details\n"_s;
    for (const auto& [name, value] : facts) {
        // Empty facts get no line. The name and the value go into a single `arg` call, so a `%1`
        // or `%2` in an invitation stays plain text.
        if (!value.isEmpty())
            data += u"**%1:** %2\n"_s.arg(name, MarkdownEscapes::text(value));
    }
    QStringList sections;
    // The emails are Markdown already, so unlike the facts above, they aren't escaped.
    for (const Thread& thread : threads)
        sections << u"### Emails with %1\n%2"_s.arg(thread.address, thread.mails);
    return sections.isEmpty() ? data : data + u"\n## Recent Email Threads\n\n"_s + sections.join(u"\n\n");
}

QString BriefingText::prompt(const CalendarEvent& event, const QString& meetingData)
{
    const QStringList attendees = extractAttendeeEmails(event);
    return TextTemplate(u":/workflows/briefing.txt"_s)
        .fill({{u"title"_s, title(event)},
               {u"startTime"_s, startTime(event)},
               {u"attendees"_s, attendees.isEmpty() ? u"no listed attendees"_s : attendees.join(u", ")},
               {u"data"_s, meetingData}});
}

QString BriefingText::question(const CalendarEvent& event)
{
    return qtTrId("meetingPrep.question").arg(title(event), startTime(event));
}

QString BriefingText::announcement(const CalendarEvent& event, const QDateTime& now)
{
    if (event.start <= now)
        return qtTrId("meetingPrep.now").arg(title(event));
    // Rounds to the nearest minute, so 90 seconds become 2. The minimum of 1 keeps a meeting that
    // starts in 20 seconds from being announced as 0 minutes away.
    const int minutes = std::max(1, qRound(double(now.secsTo(event.start)) / 60));
    return qtTrId("meetingPrep.inMinutes", minutes).arg(title(event));
}
