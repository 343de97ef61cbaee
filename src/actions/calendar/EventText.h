#pragma once

#include "platform/Calendar.h"

/// Describes events for the user and for models.
namespace EventText {
/// A numbered list in Markdown, with a note about any events that are missing.
QString formatEvents(const CalendarListing& listing);

/// The title in a single line of limited length.
QString title(const CalendarEvent& event);
/// The title and the time, in the user's date format.
QString description(const CalendarEvent& event);
/// The title and the time in a single line: "Haircut, Thursday, 31 December 2026, 16:00".
QString line(const CalendarEvent& event);
/// The times of the reminders, or that it's too late for one. Each line begins with a line break.
QString reminders(const QList<QDateTime>& reminders);
/// The times of the events, for a model that may have to change them. Leaves out text from invitations.
QString times(const QList<CalendarEvent>& events);
/// The dates of an event, also for the model, in the format that the model itself uses.
QString dates(const CalendarEvent& event);
} // namespace EventText
