/*
 * Turns the text parameters of a calendar request into time ranges, new events and changes to
 * existing ones. Times are parsed first, and the raw text is then checked again for a missing
 * hour, because the parsed QDateTime no longer shows that. For whole days, the parameters name the
 * last day, while the resulting range or event ends at the start of the day after; copyOf converts
 * back. It also builds on change, so a copy follows the same rules as an edit.
 */
#include "actions/calendar/EventRequest.h"

#include "actions/ActionDate.h"
#include "actions/OpenQuestion.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
const QString startKey = u"startDate"_s;
const QString endKey = u"endDate"_s;
const QString locationKey = u"location"_s;
const QString notesKey = u"notes"_s;
constexpr qint64 defaultLength = 3600; // in seconds

/// Returns nothing if the parameter is missing. If it isn't a time, asks the user for it.
std::optional<QDateTime> timeIn(const ActionParameters& parameters, const QString& key)
{
    // A missing or blank value gives empty text and counts as absent. Other text that can't be
    // parsed leads to the question.
    const QString text = parameters.value(key).trimmed();
    const std::optional<QDateTime> time = parseDate(text);
    if (!time && !text.isEmpty())
        throw OpenQuestion(qtTrId("action.calendar.unreadableTime").arg(text));
    return time;
}

bool hasOnlyDate(const ActionParameters& parameters, const QString& key)
{
    return isDateOnly(parameters.value(key));
}

QDateTime startOfNextDay(const QDateTime& day)
{
    // Goes through the date instead of adding 24 hours, so the result is the start of a day even
    // when the clocks change.
    return day.date().addDays(1).startOfDay();
}

/// Reminders are given in minutes before the start. For all-day events, they count from 9 AM, because nobody wants to
/// be reminded at midnight.
QList<QDateTime> remindersIn(const ActionParameters& parameters, const QDateTime& start, bool isAllDay)
{
    // Group 2 stands for hours and group 3 for days. Without either, the number means minutes: "2
    // hours before" gives 120, "1d" gives 1440 and "15" gives 15. Seven digits at most keep the
    // multiplication below from overflowing.
    static const QRegularExpression pattern(
        uR"((?i)\A(\d{1,7}) ?(?:m(?:in(?:ute)?s?)?|(h(?:ours?)?)|(d(?:ays?)?))?(?: before)?\z)"_s);
    constexpr qint64 maxMinutes = 10 * 366 * 1440;
    QList<QDateTime> reminders;
    for (const QString& text : parameters.value(u"reminder"_s).split(u',', Qt::SkipEmptyParts)) {
        if (text.trimmed().toLower() == u"none")
            continue;
        const QRegularExpressionMatch found = pattern.match(text.trimmed());
        // Without a match, nothing is captured and the minutes are 0, which would pass the limit.
        // That's why hasMatch is checked as well.
        const int unit = found.hasCaptured(3) ? 1440 : found.hasCaptured(2) ? 60 : 1;
        const qint64 minutes = unit * found.captured(1).toLongLong();
        if (!found.hasMatch() || minutes > maxMinutes)
            throw Error(qtTrId("action.calendar.unreadableReminder").arg(text.trimmed()));
        // For an all-day event on 3 May, "60" gives 8:00 on that day. For an event at 16:00, it
        // gives 15:00.
        const QDateTime due = isAllDay ? QDateTime(start.toLocalTime().date(), QTime(9, 0)) : start;
        reminders << due.addSecs(-60 * minutes);
    }
    return reminders;
}

/// Keeps the event's own notes, which may contain the agenda or the dial-in details.
QString appendNotes(const QString& existing, const QString& added)
{
    // The added line breaks make the comparison end at a whole line. "Call Ann" isn't contained in
    // "Call Anna", but it is in "Call Ann\nBring cake", which then replaces the notes instead of
    // repeating the first line.
    const bool containsExisting = existing.isEmpty() || (added + u'\n').startsWith(existing + u'\n');
    return containsExisting ? added : existing + u'\n' + added;
}

/// Returns which text fields of the event to delete. Throws if one of them can't be deleted. Otherwise, the user would
/// be told that everything was changed.
QStringList fieldsToClear(const ActionParameters& parameters)
{
    // "Location, notes" gives both keys. A missing parameter gives an empty list, which passes the
    // check.
    static const QRegularExpression separator(uR"([\s,]+)"_s);
    const QStringList keys = parameters.value(u"clear"_s).toLower().split(separator, Qt::SkipEmptyParts);
    if (!std::ranges::all_of(keys, [](const QString& key) { return key == locationKey || key == notesKey; }))
        throw Error(qtTrId("action.calendar.nothingToChange"));
    return keys;
}

QDateTime onDay(const QDateTime& day, const QDateTime& hour)
{
    return {day.date(), hour.toLocalTime().time()};
}
} // namespace

EventRequest::Range EventRequest::rangeFor(const ActionParameters& parameters)
{
    constexpr qint64 maxDays = 100 * 366; // in days; prevents dates that are out of range
    // A missing, unreadable or negative number falls back to 7 days below.
    const qint64 days = std::min(parameters.value(u"days"_s).toLongLong(), maxDays);
    const QDateTime from = timeIn(parameters, startKey).value_or(QDate::currentDate().startOfDay());
    const QDateTime to = timeIn(parameters, endKey).value_or(from.addDays(days > 0 ? days : 7));
    // An end of 2026-05-03 without an hour includes that whole day, so the range ends when 4 May
    // begins.
    return {from, hasOnlyDate(parameters, endKey) ? startOfNextDay(to) : to};
}

CalendarEvent EventRequest::newEvent(const ActionParameters& parameters)
{
    if (parameters.value(u"title"_s).isEmpty())
        throw Error(qtTrId("action.calendar.missingTitle"));
    const std::optional<QDateTime> start = timeIn(parameters, startKey);
    if (!start)
        throw Error(qtTrId("action.calendar.missingStart"));
    const std::optional<QDateTime> end = timeIn(parameters, endKey);
    // The start alone decides this. If it has no hour, an hour in the end is dropped.
    const bool isAllDay = hasOnlyDate(parameters, startKey);
    return {.title = parameters[u"title"_s],
            .start = *start,
            .end = isAllDay ? startOfNextDay(end.value_or(*start).toLocalTime())
                            : end.value_or(start->addSecs(defaultLength)),
            .isAllDay = isAllDay,
            .location = parameters.value(locationKey),
            .notes = parameters.value(notesKey),
            .reminders = remindersIn(parameters, *start, isAllDay)};
}

CalendarChange EventRequest::change(const ActionParameters& parameters, const CalendarEvent& event)
{
    const QStringList clearedFields = fieldsToClear(parameters);
    // Models use an empty string for something that doesn't change, and the window shows it as "Unchanged".
    const auto text = [&](const QString& key) {
        // There are three outcomes: new text, an empty string to delete the field, or nothing to
        // leave it alone. New text takes precedence over "clear".
        if (const QString value = parameters.value(key); !value.trimmed().isEmpty())
            return std::optional(value);
        return clearedFields.contains(key) ? std::optional(QString()) : std::nullopt;
    };
    CalendarChange change{.title = text(u"newTitle"_s),
                          .start = timeIn(parameters, startKey),
                          .end = timeIn(parameters, endKey),
                          .location = text(locationKey),
                          .notes = text(notesKey)};
    // If the notes are cleared as well, the new text replaces the old notes instead of going below
    // them.
    if (change.notes && !clearedFields.contains(notesKey))
        change.notes = appendNotes(event.notes, *change.notes);
    if (change.start && hasOnlyDate(parameters, startKey))
        change.start = onDay(*change.start, event.start);
    // An all-day event gets the day after as its end. A timed event keeps its usual hour on the
    // new day.
    if (change.end && hasOnlyDate(parameters, endKey))
        change.end = event.isAllDay ? startOfNextDay(*change.end) : onDay(*change.end, event.end);
    // Reminders count from the new start. An all-day event that gets an hour is treated as a timed
    // event here.
    change.reminders = remindersIn(parameters, change.start.value_or(event.start),
                                   event.isAllDay && (!change.start || hasOnlyDate(parameters, startKey)));
    if (!change.start || change.end)
        return change;
    // Keeps the length: 10:00 to 11:30 moved to 14:00 ends at 15:30. An all-day event that gets an
    // hour has no usable length, so it lasts one hour.
    if (!event.isAllDay)
        change.end = change.start->addMSecs(event.start.msecsTo(event.end));
    else if (!hasOnlyDate(parameters, startKey))
        change.end = change.start->addSecs(defaultLength);
    else // add days instead of hours, because a day isn't always 24 hours long when the clocks change
        change.end = change.start->addDays(event.start.toLocalTime().date().daysTo(event.end.toLocalTime().date()));
    return change;
}

ActionParameters EventRequest::copyOf(const CalendarEvent& event, const ActionParameters& parameters)
{
    const CalendarChange change = EventRequest::change(parameters, event);
    const QDateTime start = change.start.value_or(event.start);
    const QDateTime end = change.end.value_or(event.end);
    const bool isAllDay = event.isAllDay && (!change.start || hasOnlyDate(parameters, startKey));
    const auto isoText = [isAllDay](const QDateTime& time) {
        return isAllDay ? time.toLocalTime().date().toString(Qt::ISODate) : time.toUTC().toString(Qt::ISODate);
    };
    // newEvent adds a day to the end of all-day events, so one is taken off here. Without this, a
    // copy would be a day longer than the event.
    return {{u"title"_s, change.title.value_or(event.title)},
            {startKey, isoText(start)},
            {endKey, isoText(isAllDay ? end.toLocalTime().addDays(-1) : end)},
            {locationKey, change.location.value_or(event.location)},
            {notesKey, change.notes.value_or(event.notes)}};
}

ActionRequest EventRequest::listFor(const ActionRequest& request)
{
    const QDate today = QDate::currentDate();
    // An unreadable date falls back to today, because this list is meant to help with a question.
    // If today is 10 May, a start of 20 May lists 10 to 26 May, and a start of 1 May lists 1 to 16
    // May.
    const QDate day = parseDate(request.parameters.value(startKey)).value_or(today.startOfDay()).toLocalTime().date();
    return {.provider = ActionProviderType::calendar,
            .actionType = ActionType::read,
            .parameters = {{startKey, std::min(today, day).toString(Qt::ISODate)},
                           {endKey, std::max(today, day).addDays(6).toString(Qt::ISODate)},
                           {mentionedTitle, request.parameters.value(u"title"_s)}},
            .reasoning = u"To find the event"_s};
}
