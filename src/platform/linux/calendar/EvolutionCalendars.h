#pragma once

#include "platform/linux/calendar/CalendarPlaces.h"

/// The calendars of GNOME Calendar, Evolution and Cinnamon, which Evolution Data Server keeps. Each passes for a single
/// `.ics` file, under a path that no file has. The calls block, and throw an Error when the service doesn't answer.
namespace EvolutionCalendars {
/// Those that the user hasn't hidden. None where the service isn't installed.
QList<CalendarPlace> all();

/// Whether their own program shows the reminders. It comes with every desktop, some time after the login.
bool haveBell();

bool holds(const QString& path);
bool isWritable(const QString& path);
QByteArray read(const QString& path);
/// Hands over the events that differ.
void write(const QString& path, const QByteArray& before, const QByteArray& after);
} // namespace EvolutionCalendars
