#include "platform/linux/calendar/CalendarFolder.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "base/text/UuidText.h"
#include "platform/linux/calendar/IcsEditor.h"

#include <algorithm>
#include <dirent.h>
#include <QDir>
#include <QRegularExpression>
#include <QUuid>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace {
const QString suffix = u".ics"_s;

/// The `.ics` files in a folder, at most `limit`; nothing when it can't be read. QDir would take as long to list them
/// as libical to parse them.
std::optional<QStringList> icsFilesIn(const QString& folder, qsizetype limit = -1)
{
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

/// What vdirsyncer has noted of a calendar's name on the server.
QString displayName(const QString& folder)
{
    const QString file = folder + u"/displayname"_s;
    return QFileInfo(file).isFile() ? QString::fromUtf8(readFile(file)).simplified() : QString();
}

/// vdirsyncer gives what it reads from a site a hash as its id.
bool isFromSite(const IcsEvent& event)
{
    static const QRegularExpression hash(uR"(\A[0-9a-f]{64}\z)"_s);
    return hash.match(event.uid).hasMatch();
}

bool isOfWholeDays(const IcsEvent& event)
{
    return event.start.isDate;
}

void keepEarliest(CalendarListing& listing)
{
    std::ranges::sort(listing.events, {}, [](const CalendarEvent& event) {
        return std::tie(event.start, event.end, event.title, event.id);
    });
    if (listing.events.size() > CalendarListing::limit) {
        listing.events.resize(CalendarListing::limit);
        listing.isCutShort = true;
    }
}
} // namespace

QList<CalendarFolder::Place> CalendarFolder::calendarsIn(const QString& folder, bool looksDeeper)
{
    QList<Place> calendars;
    const auto entries =
        QDir(folder).entryInfoList({u'*' + suffix}, QDir::AllDirs | QDir::Files | QDir::NoDotAndDotDot);
    for (const QFileInfo& entry : entries) {
        if (!entry.isDir()) {
            calendars.append({entry.completeBaseName(), entry.completeBaseName(), entry.filePath(), false});
            continue;
        }
        // A folder of folders is an account, as vdirsyncer makes them.
        const bool mayBeAccount = looksDeeper && icsFilesIn(entry.filePath(), 1) == QStringList();
        const QList<Place> within = mayBeAccount ? calendarsIn(entry.filePath(), false) : QList<Place>();
        calendars.append(within.isEmpty() ? QList<Place>{{entry.fileName(), entry.fileName(), entry.filePath(), true}}
                                          : within);
    }
    std::ranges::sort(calendars, {},
                      [](const Place& place) { return std::pair(place.name.toCaseFolded(), place.path); });
    return calendars;
}

QString CalendarFolder::listOf(const QList<Place>& calendars)
{
    QStringList names;
    for (const Place& place : calendars)
        names << place.name;
    return names.isEmpty() ? QString() : u' ' + qtTrId("calendar.thereAre").arg(names.join(u", "));
}

QList<CalendarFolder::Place> CalendarFolder::calendars() const
{
    QList<Place> calendars = calendarsIn(m_path);
    QStringList names;
    for (Place& place : calendars) {
        if (const QString name = displayName(place.path); place.isFolder && !name.isEmpty())
            place.name = name;
        names << place.name.toCaseFolded();
    }
    for (Place& place : calendars) {
        if (names.count(place.name.toCaseFolded()) > 1)
            place.name = QDir(m_path).relativeFilePath(place.path);
    }
    return calendars;
}

CalendarFolder::Place CalendarFolder::named(const QString& name) const
{
    const QList<Place> all = calendars();
    for (QString Place::* const kind : {&Place::name, &Place::fileName}) {
        QList<Place> found = all;
        found.removeIf([&](const Place& place) { return caseFolded(place.*kind) != caseFolded(name.trimmed()); });
        if (found.size() == 1)
            return found.first();
    }
    throw Error(qtTrId("calendar.notFound").arg(name) + listOf(all));
}

CalendarFolder::Place CalendarFolder::placeFor(const QString& name)
{
    const QList<Place> all = calendars();
    if (all.isEmpty())
        return {.name = u"Calendar"_s, .path = m_path + u"/Calendar"_s, .isFolder = true};
    if (!name.trimmed().isEmpty()) {
        const Place place = named(name);
        checkKeepsChanges(place);
        return place;
    }
    // Birthdays and holidays often come from a server that takes no others.
    const QList<Place> possible = open(all);
    if (possible.size() == 1 && !holdsOnly(possible.first(), isOfWholeDays))
        return possible.first();
    throw Error(possible.isEmpty() ? qtTrId("calendar.noneForEvents")
                                   : qtTrId("calendar.whichForEvents") + listOf(possible));
}

QStringList CalendarFolder::calendarsForEvents()
{
    QStringList names;
    for (const Place& place : open(calendars()))
        names << place.name;
    return names;
}

QList<CalendarFolder::Place> CalendarFolder::open(QList<Place> calendars)
{
    calendars.removeIf([this](const Place& place) {
        const QFileInfo file(place.path);
        return !file.isWritable() || !file.permission(QFile::WriteOwner) || holdsOnly(place, isFromSite);
    });
    return calendars;
}

void CalendarFolder::checkKeepsChanges(const std::optional<Place>& calendar)
{
    if (calendar && holdsOnly(*calendar, isFromSite))
        throw Error(qtTrId("calendar.fromSite").arg(calendar->name));
}

bool CalendarFolder::holdsOnly(const Place& calendar, bool (*isSuch)(const IcsEvent&))
{
    bool isEmpty = true;
    bool holdsOther = false;
    forEachFile({calendar}, [&](const IcsFile& file) {
        isEmpty &= file.events.isEmpty();
        holdsOther |= !std::ranges::all_of(file.events, isSuch);
    });
    return !isEmpty && !holdsOther;
}

std::optional<CalendarFolder::Place> CalendarFolder::placeOf(const CalendarEvent& event) const
{
    const QList<Place> all = calendars();
    const auto found = std::ranges::find_if(all, [&](const Place& place) {
        return event.file == place.path || QFileInfo(event.file).path() == place.path;
    });
    return found == all.end() ? std::nullopt : std::optional(*found);
}

QString CalendarFolder::calendarOf(const CalendarEvent& event) const
{
    return placeOf(event).value_or(Place()).name;
}

const std::optional<IcsFile>& CalendarFolder::parsed(const QString& path, bool isFolderUnchanged)
{
    Parsed& known = m_parsed[path];
    if (isFolderUnchanged && known.isWatched && known.file)
        return known.file;

    struct stat status = {};
    ::lstat(QFile::encodeName(path).constData(), &status);
    known.isWatched = S_ISREG(status.st_mode) && status.st_nlink == 1;
    if (S_ISLNK(status.st_mode))
        ::stat(QFile::encodeName(path).constData(), &status);
    const std::array<qint64, 3> stamp{qint64(status.st_ino), status.st_size,
                                      status.st_ctim.tv_sec * 1'000'000'000 + status.st_ctim.tv_nsec};
    if (known.stamp == stamp)
        return known.file;

    known.stamp = stamp;
    known.file.reset();
    if (S_ISREG(status.st_mode) && status.st_size <= IcsFile::largest) {
        try {
            known.file = IcsFile::parse(path, readFile(path));
        } catch (const FileError&) {
            known.stamp = {}; // reported as unreadable, and tried again the next time
        }
    }
    return known.file;
}

QStringList CalendarFolder::forEachFile(const QList<Place>& calendars, const std::function<void(const IcsFile&)>& use)
{
    QStringList unreadable;
    for (const Place& calendar : calendars) {
        const bool isUnchanged = calendar.isFolder && !m_changes.mayHaveChanged(calendar.path);
        const auto paths = calendar.isFolder ? icsFilesIn(calendar.path) : QStringList{calendar.path};
        if (!paths)
            unreadable.append(calendar.name);
        for (const QString& path : paths.value_or(QStringList())) {
            if (const std::optional<IcsFile>& file = parsed(path, isUnchanged))
                use(*file);
            else
                unreadable.append(QDir(m_path).relativeFilePath(path));
        }
    }
    unreadable.sort();
    return unreadable;
}

CalendarListing CalendarFolder::events(const QDateTime& from, const QDateTime& to, const QString& calendarName)
{
    if (to < from)
        throw Error(qtTrId("calendar.endBeforeStart"));

    CalendarListing listing;
    const auto collect = [&, from = from.toUTC(), to = to.toUTC()](const IcsFile& file) {
        listing.events.append(file.occurrences(from, to, CalendarListing::limit));
        if (listing.events.size() > 10 * CalendarListing::limit)
            keepEarliest(listing);
    };
    listing.unreadableFiles =
        forEachFile(calendarName.isEmpty() ? calendarsIn(m_path) : QList{named(calendarName)}, collect);
    keepEarliest(listing);
    return listing;
}

std::optional<CalendarEvent> CalendarFolder::find(const QString& id)
{
    std::optional<CalendarEvent> found;
    forEachFile(calendarsIn(m_path), [&](const IcsFile& file) {
        if (!found)
            found = file.find(id);
    });
    return found;
}

std::optional<CalendarEvent> CalendarFolder::current(const CalendarEvent& event)
{
    const std::optional<IcsFile>& file = parsed(event.file);
    return file ? file->current(event) : std::nullopt;
}

CalendarEvent CalendarFolder::add(CalendarEvent event, const QString& calendarName)
{
    const Place calendar = placeFor(calendarName);
    const auto removed = m_removed.extract({event.id, event.occurrence});
    const bool isOfSeries = removed && event.occurrence && placeOf(event).value_or(Place()).path == calendar.path;
    if (isOfSeries && putBack(event, removed.mapped()))
        return current(event).value_or(event);
    const QString name = uuidText(QUuid::createUuid());
    if (!removed || event.occurrence || find(event.id)) // its guests know the appointment by its id
        event.id = name;
    event.occurrence.reset();
    event.file = calendar.isFolder ? calendar.path + u'/' + name + suffix : calendar.path;
    IcsEditor editor(event.file);
    editor.add(event, removed ? std::optional(removed.mapped()) : std::nullopt);
    editor.save(false);
    return current(event).value_or(event);
}

bool CalendarFolder::putBack(const CalendarEvent& wanted, const IcsText& removed)
{
    IcsEditor editor(wanted.file);
    if (!editor.putBack(wanted, removed))
        return false;
    editor.save(false);
    const std::optional<CalendarEvent> back = current(wanted);
    const auto isAsWanted = [&](auto CalendarEvent::* field) { return back && (*back).*field == wanted.*field; };
    CalendarChange change;
    if (!isAsWanted(&CalendarEvent::title))
        change.title = wanted.title;
    if (!isAsWanted(&CalendarEvent::start) || !isAsWanted(&CalendarEvent::end)) {
        change.start = wanted.start;
        change.end = wanted.end;
    }
    if (!isAsWanted(&CalendarEvent::location))
        change.location = wanted.location;
    if (!isAsWanted(&CalendarEvent::notes))
        change.notes = wanted.notes;
    if (back && change != CalendarChange())
        this->change(*back, change);
    return back.has_value();
}

void CalendarFolder::change(const CalendarEvent& event, const CalendarChange& change)
{
    checkKeepsChanges(placeOf(event));
    IcsEditor editor(event.file);
    editor.change(event, change);
    editor.save(false);
}

void CalendarFolder::remove(const CalendarEvent& event)
{
    checkKeepsChanges(placeOf(event));
    IcsEditor editor(event.file);
    const IcsText removed = editor.remove(event);
    const bool isWholeCalendar = std::ranges::count(calendarsIn(m_path), event.file, &Place::path) > 0;
    editor.save(!isWholeCalendar);
    m_removed.insert_or_assign({event.id, event.occurrence}, removed);
}
