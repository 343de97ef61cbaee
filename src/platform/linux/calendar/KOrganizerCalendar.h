#pragma once

#include "platform/linux/calendar/CalendarPlaces.h"
#include "platform/linux/calendar/IcsSource.h"

/// KOrganizer's default calendar, which is a file that it watches and writes.
namespace KOrganizerCalendar {
QList<CalendarPlace> all();
/// Whether KOrganizer has other calendars, such as those of online accounts. Only KDE's own programs can read them.
bool hasOtherCalendars();

/// Null if the path belongs to another calendar.
std::unique_ptr<const IcsSource> at(const QString& path);
} // namespace KOrganizerCalendar
