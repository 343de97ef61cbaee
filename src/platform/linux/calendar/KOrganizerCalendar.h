#pragma once

#include "platform/linux/calendar/CalendarPlaces.h"
#include "platform/linux/calendar/IcsSource.h"

/// The calendar that KOrganizer begins with: a file that it watches and writes.
namespace KOrganizerCalendar {
QList<CalendarPlace> all();
/// Whether it has others beside that one, such as those of online accounts, which only KDE's own programs can read.
bool hasOthers();

/// Null for the path of another calendar.
std::unique_ptr<const IcsSource> at(const QString& path);
} // namespace KOrganizerCalendar
