#pragma once

#include "platform/linux/calendar/CalendarPlaces.h"
#include "platform/linux/calendar/IcsSource.h"

/// The calendars of GNOME Calendar, Evolution and Cinnamon, which Evolution Data Server keeps. Each passes for a single
/// `.ics` file, under a path that no file has. The calls block, and throw an Error when the service doesn't answer.
namespace EvolutionCalendars {
/// Those that the user hasn't hidden. None where the service isn't installed.
QList<CalendarPlace> all();

/// Whether their own program shows the reminders. It comes with every desktop, some time after the login.
bool haveBell();

/// Null when it isn't the path of such a calendar.
std::unique_ptr<const IcsSource> at(const QString& path);
} // namespace EvolutionCalendars
