#pragma once

#include "platform/Calendar.h"

/// Events in words.
namespace EventText {
/// The numbered list, as Markdown, and what is missing from it.
QString formatEvents(const CalendarListing& listing);

/// In one line of a bearable length.
QString title(const CalendarEvent& event);
/// The title and when it is, as the user writes dates.
QString description(const CalendarEvent& event);
/// The title and when it is, in one line: "Haircut, Thursday, 31 December 2026, 16:00".
QString line(const CalendarEvent& event);
/// When the user is reminded, or that it is too late for that, a line each, behind a line break.
QString reminders(const QList<QDateTime>& reminders);
/// For the model, which must know the day to change the hour, but reads no words of an invitation.
QString times(const QList<CalendarEvent>& events);
/// For the model, too, as it writes them.
QString dates(const CalendarEvent& event);
} // namespace EventText
