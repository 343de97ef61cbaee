#include "platform/linux/calendar/CalendarPlaces.h"

#include "base/Files.h"
#include "base/text/Text.h"

#include <algorithm>
#include <dirent.h>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// What vdirsyncer has noted of a calendar's name on the server.
QString displayName(const QString& folder)
{
    const QString file = folder + u"/displayname"_s;
    return QFileInfo(file).isFile() ? QString::fromUtf8(readFile(file)).simplified() : QString();
}

QList<CalendarPlace> calendarsIn(const QString& folder, bool looksDeeper)
{
    QList<CalendarPlace> calendars;
    const auto entries =
        QDir(folder).entryInfoList({u'*' + CalendarPlaces::suffix}, QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot);
    for (const QFileInfo& entry : entries) {
        if (!entry.isDir()) {
            calendars.append({entry.completeBaseName(), entry.completeBaseName(), entry.filePath(), false});
            continue;
        }
        // A folder of folders is an account, as vdirsyncer makes them.
        const bool mayBeAccount = looksDeeper && CalendarPlaces::filesIn(entry.filePath(), 1) == QStringList();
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

QList<CalendarPlace> CalendarPlaces::unnamedIn(const QString& folder)
{
    return calendarsIn(folder, true);
}

QString CalendarPlaces::listOf(const QList<CalendarPlace>& calendars)
{
    QStringList names;
    for (const CalendarPlace& place : calendars)
        names << place.name;
    return names.isEmpty() ? QString() : u' ' + qtTrId("calendar.thereAre").arg(names.join(u", "));
}

QList<CalendarPlace> CalendarPlaces::in(const QString& folder)
{
    QList<CalendarPlace> calendars = calendarsIn(folder, true);
    QStringList names;
    for (CalendarPlace& place : calendars) {
        if (const QString name = displayName(place.path); place.isFolder && !name.isEmpty())
            place.name = name;
        names << place.name.toCaseFolded();
    }
    for (CalendarPlace& place : calendars) {
        if (names.count(place.name.toCaseFolded()) > 1)
            place.name = QDir(folder).relativeFilePath(place.path);
    }
    return calendars;
}

CalendarPlace CalendarPlaces::named(const QString& name, const QString& folder)
{
    const QList<CalendarPlace> all = in(folder);
    for (QString CalendarPlace::* const kind : {&CalendarPlace::name, &CalendarPlace::fileName}) {
        QList<CalendarPlace> found = all;
        found.removeIf(
            [&](const CalendarPlace& place) { return caseFolded(place.*kind) != caseFolded(name.trimmed()); });
        if (found.size() == 1)
            return found.first();
    }
    throw Error(qtTrId("calendar.notFound").arg(name) + listOf(all));
}

std::optional<QStringList> CalendarPlaces::filesIn(const QString& folder, qsizetype limit)
{
    // QDir would take as long to list them as libical to parse them.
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
