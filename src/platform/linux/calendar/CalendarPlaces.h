#pragma once

#include <optional>
#include <QList>
#include <QStringList>

/// Where a calendar is stored, and what it's called.
struct CalendarPlace
{
    enum class Program { none, evolution, kOrganizer };

    QString name;      ///< as calendar programs show it; if calendars share a name, their path or account instead
    QString otherName; ///< the file name without the extension, or for a program's calendar, its name and account
    QString path;
    bool isFolder = false;
    Program program = Program::none; ///< the desktop's calendar program, if it stores the calendar elsewhere

    bool belongsToProgram() const { return program != Program::none; }
};

/// The calendars in a folder: each folder of `.ics` files, and each single `.ics` file. If the default folder contains
/// no calendar besides Quorin's own, also includes those of the desktop's calendar programs.
namespace CalendarPlaces {
inline const QString suffix = QStringLiteral(".ics");

/// Whether vdirsyncer synchronizes calendars. One of them may have the same name as Quorin's own.
bool isSynchronized();
/// The calendar that Quorin creates if there's no other.
CalendarPlace own(const QString& folder);
QList<CalendarPlace> in(const QString& folder);
/// The calendar with this name. Ignores case. If there isn't one, throws an Error that lists the available ones.
CalendarPlace named(const QString& name, const QString& folder);
QStringList namesOf(const QList<CalendarPlace>& calendars);
/// The end of an error message: " You have: Private, Work."
QString listOf(const QList<CalendarPlace>& calendars);

/// The files of a calendar that is a folder, up to `limit`. Returns nothing if the folder can't be read.
std::optional<QStringList> filesIn(const QString& folder, qsizetype limit = -1);
} // namespace CalendarPlaces
