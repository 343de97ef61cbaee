#include "platform/linux/calendar/CalendarFolder.h"

#include "base/Error.h"
#include "base/text/UuidText.h"
#include "platform/linux/calendar/EvolutionCalendars.h"
#include "platform/linux/calendar/IcsEditor.h"

#include <algorithm>
#include <QDir>
#include <QUuid>

namespace {
void keepEarliest(CalendarListing& listing)
{
    std::ranges::sort(listing.events, {}, [](const CalendarEvent& event) {
        return std::tie(event.start, event.end, event.title, event.id);
    });
    if (listing.events.size() > CalendarListing::limit) {
        listing.events.resize(CalendarListing::limit);
        listing.isTruncated = true;
    }
}
} // namespace

CalendarPlace CalendarFolder::placeFor(const QString& name)
{
    const QList<CalendarPlace> all = CalendarPlaces::in(m_path);
    const CalendarPlace ownCalendar = CalendarPlaces::own(m_path);
    if (all.isEmpty())
        return ownCalendar;
    const QList<CalendarPlace> writable = writableCalendars(all);
    if (!name.trimmed().isEmpty()) {
        const CalendarPlace place = CalendarPlaces::named(name, m_path);
        checkWritable(place);
        if (std::ranges::count(writable, place.path, &CalendarPlace::path) > 0)
            return place;
    }
    if (writable.size() == 1)
        return writable.first();
    throw Error(writable.isEmpty() ? qtTrId("calendar.noneForEvents")
                                   : qtTrId("calendar.whichForEvents") + CalendarPlaces::listOf(writable));
}

QStringList CalendarFolder::calendarsForEvents()
{
    return CalendarPlaces::namesOf(writableCalendars(CalendarPlaces::in(m_path)));
}

QList<CalendarPlace> CalendarFolder::writableCalendars(QList<CalendarPlace> calendars)
{
    calendars.removeIf([](const CalendarPlace& place) {
        try {
            return IcsSource::at(place.path)->isReadOnly();
        } catch (const Error&) {
            return true; // the service doesn't answer, so it wouldn't accept an event, either
        }
    });
    // Leave out Quorin's own calendar, because calendar programs don't show it.
    if (std::ranges::any_of(calendars, &CalendarPlace::belongsToProgram))
        calendars.removeIf(std::not_fn(&CalendarPlace::belongsToProgram));
    return calendars;
}

void CalendarFolder::checkWritable(const std::optional<CalendarPlace>& calendar)
{
    if (calendar && IcsSource::at(calendar->path)->isReadOnly())
        throw Error(qtTrId("calendar.readOnly").arg(calendar->name));
}

std::optional<CalendarPlace> CalendarFolder::placeOf(const CalendarEvent& event) const
{
    const QList<CalendarPlace> all = CalendarPlaces::in(m_path);
    const auto found = std::ranges::find_if(all, [&](const CalendarPlace& place) {
        return event.file == place.path || QFileInfo(event.file).path() == place.path;
    });
    return found == all.end() ? std::nullopt : std::optional(*found);
}

QString CalendarFolder::calendarOf(const CalendarEvent& event) const
{
    return placeOf(event).value_or(CalendarPlace()).name;
}

const std::optional<IcsFile>& CalendarFolder::parsedFile(const QString& path, bool isFolderUnchanged)
{
    ParsedFile& cached = m_parsedFiles[path];
    if (isFolderUnchanged && cached.version.isWatched && cached.file)
        return cached.file;
    try {
        if (const std::optional<QByteArray> text = IcsSource::at(path)->readIfChanged(cached.version))
            cached.file = IcsFile::parse(path, *text);
    } catch (const Error&) {
        cached = {}; // the file is reported as unreadable, and read again next time
    }
    return cached.file;
}

QStringList CalendarFolder::forEachFile(const QList<CalendarPlace>& calendars,
                                        const std::function<void(const IcsFile&)>& use)
{
    QStringList unreadable;
    for (const CalendarPlace& calendar : calendars) {
        const bool isUnchanged = calendar.isFolder && !m_changes.mayHaveChanged(calendar.path);
        const auto paths = calendar.isFolder ? CalendarPlaces::filesIn(calendar.path) : QStringList{calendar.path};
        if (!paths)
            unreadable.append(calendar.name);
        for (const QString& path : paths.value_or(QStringList())) {
            if (const std::optional<IcsFile>& file = parsedFile(path, isUnchanged))
                use(*file);
            else
                unreadable.append(calendar.belongsToProgram() ? calendar.name : QDir(m_path).relativeFilePath(path));
        }
    }
    unreadable.sort();
    return unreadable;
}

CalendarListing CalendarFolder::events(const QDateTime& from, const QDateTime& to, const QString& calendarName)
{
    if (to < from)
        throw Error(qtTrId("calendar.endBeforeStart"));

    const QList<CalendarPlace> calendars =
        calendarName.isEmpty() ? CalendarPlaces::in(m_path) : QList{CalendarPlaces::named(calendarName, m_path)};
    CalendarListing listing;
    listing.unreadableFiles = forEachFile(calendars, [&, from = from.toUTC(), to = to.toUTC()](const IcsFile& file) {
        listing.events.append(file.occurrences(from, to, CalendarListing::limit));
        if (listing.events.size() > 10 * CalendarListing::limit)
            keepEarliest(listing);
    });
    keepEarliest(listing);
    if (listing.events.isEmpty())
        listing.calendars = CalendarPlaces::namesOf(calendars);
    return listing;
}

QList<CalendarEvent> CalendarFolder::unshownReminders(const QDateTime& from, const QDateTime& to,
                                                      const std::optional<QDateTime>& otherCalendarsSince)
{
    QList<CalendarEvent> events;
    const auto collectFrom = [&](const QDateTime& first) {
        return [&events, first, to](const IcsFile& file) { events.append(file.reminders(first, to)); };
    };
    const CalendarPlace ownCalendar = CalendarPlaces::own(m_path);
    if (QFileInfo::exists(ownCalendar.path) && !CalendarPlaces::isSynchronized())
        forEachFile({ownCalendar}, collectFrom(from));
    if (!otherCalendarsSince || EvolutionCalendars::hasReminderProgram())
        return events;
    try {
        QList<CalendarPlace> otherCalendars = CalendarPlaces::in(m_path);
        // KOrganizer shows reminders that it has missed when it next starts.
        otherCalendars.removeIf(
            [](const CalendarPlace& place) { return place.program != CalendarPlace::Program::evolution; });
        forEachFile(otherCalendars, collectFrom(*otherCalendarsSince));
    } catch (const Error&) { // the next call tries again
    }
    return events;
}

std::optional<CalendarEvent> CalendarFolder::find(const QString& id)
{
    std::optional<CalendarEvent> found;
    forEachFile(CalendarPlaces::in(m_path), [&](const IcsFile& file) {
        if (!found)
            found = file.find(id);
    });
    return found;
}

std::optional<CalendarEvent> CalendarFolder::current(const CalendarEvent& event)
{
    const std::optional<IcsFile>& file = parsedFile(event.file);
    return file ? file->current(event) : std::nullopt;
}

CalendarEvent CalendarFolder::add(CalendarEvent event, const QString& calendarName)
{
    const CalendarPlace calendar = placeFor(calendarName);
    const auto removed = m_removedEvents.extract({event.id, event.occurrence});
    const QString name = uuidText(QUuid::createUuid());
    if (!removed || event.occurrence || find(event.id)) // guests know the event by its ID
        event.id = name;
    event.occurrence.reset();
    event.file = calendar.isFolder ? calendar.path + u'/' + name + CalendarPlaces::suffix : calendar.path;
    IcsEditor editor(event.file);
    editor.add(event, removed ? std::optional(removed.mapped()) : std::nullopt);
    editor.save();
    return current(event).value_or(event);
}

void CalendarFolder::checkChangeable(const CalendarEvent& event)
{
    checkWritable(placeOf(event));
    IcsEditor(event.file).checkEditable(event);
}

void CalendarFolder::change(const CalendarEvent& event, const CalendarChange& change)
{
    checkWritable(placeOf(event));
    IcsEditor editor(event.file);
    editor.change(event, change);
    editor.save();
}

void CalendarFolder::remove(const CalendarEvent& event)
{
    const std::optional<CalendarPlace> calendar = placeOf(event);
    checkWritable(calendar);
    IcsEditor editor(event.file);
    const IcsText removed = editor.remove(event);
    editor.save(!calendar || calendar->isFolder);
    m_removedEvents.insert_or_assign({event.id, event.occurrence}, removed);
}
