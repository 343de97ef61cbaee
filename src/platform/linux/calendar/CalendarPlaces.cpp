#include "platform/linux/calendar/CalendarPlaces.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "platform/linux/calendar/EvolutionCalendars.h"
#include "platform/linux/calendar/KOrganizerCalendar.h"

#include <algorithm>
#include <dirent.h>
#include <QDir>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
const QString ownName = u"Calendar"_s;

/// The calendar's name on the server, if vdirsyncer has saved it.
QString displayName(const QString& folder)
{
    const QString file = folder + u"/displayname"_s;
    return QFileInfo(file).isFile() ? QString::fromUtf8(readFileIfPossible(file)).simplified() : QString();
}

QList<CalendarPlace> calendarsIn(const QString& folder, bool isRecursive)
{
    QList<CalendarPlace> calendars;
    const auto entries =
        QDir(folder).entryInfoList({u'*' + CalendarPlaces::suffix}, QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot);
    for (const QFileInfo& entry : entries) {
        if (!entry.isDir()) {
            calendars.append({entry.completeBaseName(), entry.completeBaseName(), entry.filePath(), false});
            continue;
        }
        // A folder that only contains folders is an account, because that's how vdirsyncer stores them.
        const bool mayBeAccount = isRecursive && CalendarPlaces::filesIn(entry.filePath(), 1) == QStringList();
        const QList<CalendarPlace> within =
            mayBeAccount ? calendarsIn(entry.filePath(), false) : QList<CalendarPlace>();
        calendars.append(within.isEmpty()
                             ? QList<CalendarPlace>{{entry.fileName(), entry.fileName(), entry.filePath(), true}}
                             : within);
    }
    std::ranges::sort(calendars, {},
                      [](const CalendarPlace& place) { return std::pair(place.name.toCaseFolded(), place.path); });
    return calendars;
}
} // namespace

bool CalendarPlaces::isSynchronized()
{
    const QString shared = QStandardPaths::locate(QStandardPaths::GenericConfigLocation, u"vdirsyncer/config"_s);
    const QString configuration = shared.isEmpty() ? QDir::homePath() + u"/.vdirsyncer/config"_s : shared;
    return readFileIfPossible(configuration).contains(".ics");
}

CalendarPlace CalendarPlaces::own(const QString& folder)
{
    return {ownName, ownName, folder + u'/' + ownName, true};
}

QStringList CalendarPlaces::namesOf(const QList<CalendarPlace>& calendars)
{
    QStringList names;
    for (const CalendarPlace& place : calendars)
        names << place.name;
    return names;
}

QString CalendarPlaces::listOf(const QList<CalendarPlace>& calendars)
{
    const QStringList names = namesOf(calendars);
    return names.isEmpty() ? QString() : u' ' + qtTrId("calendar.thereAre").arg(names.join(u", "));
}

QList<CalendarPlace> CalendarPlaces::in(const QString& folder)
{
    QList<CalendarPlace> calendars = calendarsIn(folder, true);
    // If the user synchronizes calendars to this folder, the desktop's programs have them, too, and each event would
    // show up twice.
    const auto isOwn = [&](const CalendarPlace& calendar) { return calendar.path == own(folder).path; };
    if (folder == QDir::homePath() + u"/.calendars"_s && !isSynchronized() && std::ranges::all_of(calendars, isOwn))
        calendars += EvolutionCalendars::all() + KOrganizerCalendar::all();

    QStringList names;
    for (CalendarPlace& place : calendars) {
        if (const QString name = displayName(place.path); place.isFolder && !name.isEmpty())
            place.name = name;
        names << place.name.toCaseFolded();
    }
    for (CalendarPlace& place : calendars) {
        if (names.count(place.name.toCaseFolded()) > 1)
            place.name = place.belongsToProgram() ? place.otherName : QDir(folder).relativeFilePath(place.path);
    }
    return calendars;
}

CalendarPlace CalendarPlaces::named(const QString& name, const QString& folder)
{
    const QList<CalendarPlace> all = in(folder);
    for (QString CalendarPlace::* const nameMember : {&CalendarPlace::name, &CalendarPlace::otherName}) {
        QList<CalendarPlace> matches = all;
        matches.removeIf(
            [&](const CalendarPlace& place) { return caseFolded(place.*nameMember) != caseFolded(name.trimmed()); });
        if (matches.size() == 1)
            return matches.first();
    }
    throw Error(qtTrId("calendar.notFound").arg(name) + listOf(all));
}

std::optional<QStringList> CalendarPlaces::filesIn(const QString& folder, qsizetype limit)
{
    // QDir would take as long to list the files as libical takes to parse them.
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(::opendir(QFile::encodeName(folder).constData()), ::closedir);
    if (!entries)
        return {};
    QStringList paths;
    for (const dirent* entry; paths.size() != limit && (entry = ::readdir(entries.get()));) {
        const QString name = QFile::decodeName(entry->d_name);
        if (name.endsWith(suffix, Qt::CaseInsensitive) && !name.startsWith(u'.'))
            paths.append(folder + u'/' + name);
    }
    return paths;
}
