#pragma once

#include "platform/linux/calendar/CalendarPlaces.h"
#include "platform/linux/calendar/IcsSource.h"

/// The calendars of GNOME Calendar, Evolution, and Cinnamon, which are stored by Evolution Data Server. Each is treated
/// like a single `.ics` file, with a path that no real file has. The calls block, and throw an Error if the service
/// doesn't answer.
namespace EvolutionCalendars {
/// The calendars that the user hasn't hidden. Empty if the service isn't installed.
QList<CalendarPlace> all();

/// Whether there's a program that shows the reminders of these calendars. Every desktop comes with one, but it starts
/// some time after the login.
bool hasReminderProgram();

/// Null if the path doesn't belong to one of these calendars.
std::unique_ptr<const IcsSource> at(const QString& path);
} // namespace EvolutionCalendars
