#include "actions/calendar/EventText.h"

#include "base/text/Text.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
QString titleOf(const CalendarEvent& event)
{
    return event.title.isEmpty() ? qtTrId("action.calendar.untitled") : event.title;
}

QStringList linesOf(const CalendarEvent& event, qsizetype number)
{
    QStringList lines{u"**%1.** %2"_s.arg(QString::number(number), titleOf(event)),
                      u"   Start: "_s + event.start.toUTC().toString(Qt::ISODateWithMs),
                      u"   End: "_s + event.end.toUTC().toString(Qt::ISODateWithMs)};
    if (!event.location.isEmpty())
        lines << u"   Location: "_s + event.location;
    if (!event.notes.isEmpty())
        lines << u"   Notes: "_s + shortened(event.notes, 200, u"...");
    QStringList attendees;
    for (const CalendarAttendee& attendee : event.attendees) {
        const QString address = attendee.address.isEmpty() ? u"unknown"_s : attendee.address;
        attendees << u"%1 <%2>"_s.arg(attendee.name.isEmpty() ? address : attendee.name, address);
    }
    if (!attendees.isEmpty())
        lines << u"   Attendees: "_s + attendees.join(u", ");
    // A line of an invitation's own could pass for the next entry, or open a code block that swallows the list.
    return lines.replaceInStrings(u"\n"_s, u" "_s) << QString();
}
} // namespace

QString EventText::formatEvents(const CalendarListing& listing)
{
    QStringList lines{listing.events.isEmpty() ? qtTrId("action.calendar.noEvents") : u"**Upcoming Events:**\n"_s};
    for (qsizetype index = 0; index < listing.events.size(); ++index)
        lines << linesOf(listing.events[index], index + 1);
    if (listing.isCutShort)
        lines << u'\n' + qtTrId("action.calendar.cutShort").arg(listing.events.size());
    if (!listing.unreadableFiles.isEmpty())
        lines << u'\n' + qtTrId("action.calendar.unreadableFiles")
                             .arg(QString::number(listing.unreadableFiles.size()),
                                  listing.unreadableFiles.mid(0, 5).join(u", "));
    return lines.join(u'\n');
}

QString EventText::description(const CalendarEvent& event)
{
    const QLocale locale;
    const QDateTime start = event.start.toLocalTime();
    QString when = locale.toString(start.date(), QLocale::LongFormat);
    if (!event.isAllDay)
        when += u", "_s + locale.toString(start.time(), QLocale::ShortFormat);
    if (event.occurrence)
        when += u'\n' + qtTrId("action.calendar.thisOccurrence");
    return firstCharacters(titleOf(event).simplified(), 200) + u'\n' + when;
}
