#pragma once

#include <optional>
#include <QList>
#include <QStringList>

struct CalendarPlace
{
    enum class Program { none, evolution, kOrganizer };

    QString name;      ///< as calendar programs show it; where several share it, where it lies
    QString otherName; ///< its file's without the ending, or a program's with the account
    QString path;
    bool isFolder = false;
    Program program = Program::none; ///< the desktop's that keeps it elsewhere

    bool isOfProgram() const { return program != Program::none; }
};

/// The calendars in a folder: each folder of `.ics` files and each single `.ics` file is one. While the usual folder
/// has none but Quorin's own, those of the desktop's calendar programs count, too.
namespace CalendarPlaces {
inline const QString suffix = QStringLiteral(".ics");

/// Whether vdirsyncer brings calendars. One may be called like Quorin's own.
bool isSynchronised();
/// The one that Quorin makes where there is no other.
CalendarPlace own(const QString& folder);
QList<CalendarPlace> in(const QString& folder);
/// The one that is called so in any letter case. Throws an Error that tells which ones there are.
CalendarPlace named(const QString& name, const QString& folder);
QStringList namesOf(const QList<CalendarPlace>& calendars);
/// " You have: Private, Work."
QString listOf(const QList<CalendarPlace>& calendars);

/// The files of a calendar that is a folder, at most `limit`; nothing when it can't be read.
std::optional<QStringList> filesIn(const QString& folder, qsizetype limit = -1);
} // namespace CalendarPlaces
