#pragma once

#include "platform/Calendar.h"

/// Describes events.
namespace EventText {
/// A numbered list in Markdown, and what is missing from it.
QString formatEvents(const CalendarListing& listing);

/// The title in a single line of limited length.
QString title(const CalendarEvent& event);
/// The title and the time, in the user's date format.
QString description(const CalendarEvent& event);
/// The title and the time in a single line: "Haircut, Thursday, 31 December 2026, 16:00".
QString line(const CalendarEvent& event);
/// The times of the reminders, or that it's too late for one. Each line begins with a line break.
QString reminders(const QList<QDateTime>& reminders);
/// For the model. It needs the day to change the time, but doesn't get any text from an invitation.
QString times(const QList<CalendarEvent>& events);
/// Also for the model, in the format that it uses itself.
QString dates(const CalendarEvent& event);
} // namespace EventText
