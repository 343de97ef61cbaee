#pragma once

#include "platform/Calendar.h"
#include "platform/linux/calendar/CalendarPlaces.h"
#include "platform/linux/calendar/FolderChanges.h"
#include "platform/linux/calendar/IcsFile.h"
#include "platform/linux/calendar/IcsSource.h"
#include "platform/linux/calendar/IcsText.h"

#include <map>

/// Implements `Calendar` for the `CalendarPlaces` of a folder. The calls block, and all have to be on the same thread.
class CalendarFolder
{
public:
    explicit CalendarFolder(QString path) : m_path(std::move(path)) {}

    bool hasCalendars() const { return !CalendarPlaces::in(m_path).isEmpty(); }
    QString calendarNamed(const QString& name) { return placeFor(name).name; }
    QStringList calendarsForEvents();
    QString calendarOf(const CalendarEvent& event) const;
    CalendarListing events(const QDateTime& from, const QDateTime& to, const QString& calendarName);
    QList<CalendarEvent> unshownReminders(const QDateTime& from, const QDateTime& to,
                                          const std::optional<QDateTime>& otherCalendarsSince);
    std::optional<CalendarEvent> find(const QString& id);
    std::optional<CalendarEvent> current(const CalendarEvent& event);

    CalendarEvent add(CalendarEvent event, const QString& calendarName);
    void checkChangeable(const CalendarEvent& event);
    void change(const CalendarEvent& event, const CalendarChange& change);
    void remove(const CalendarEvent& event);

private:
    struct ParsedFile
    {
        IcsSource::Version version = {};
        std::optional<IcsFile> file = {}; ///< empty if it can't be read
    };

    /// The calendar that contains the event.
    std::optional<CalendarPlace> placeOf(const CalendarEvent& event) const;
    /// The calendar that new events should go to. `name` works as in `Calendar::calendarNamed`.
    CalendarPlace placeFor(const QString& name);
    /// Leaves out calendars that don't accept or keep new events.
    QList<CalendarPlace> writableCalendars(QList<CalendarPlace> calendars);
    /// Throws if this calendar is read-only.
    void checkWritable(const std::optional<CalendarPlace>& calendar);
    /// Passes each file of these calendars to `use`, and returns the names of those that can't be read.
    QStringList forEachFile(const QList<CalendarPlace>& calendars, const std::function<void(const IcsFile&)>& use);
    /// Parses the file only if it has changed since last time.
    const std::optional<IcsFile>& parsedFile(const QString& path, bool isFolderUnchanged = false);

    const QString m_path;
    QHash<QString, ParsedFile> m_parsedFiles;
    FolderChanges m_changes;
    std::map<std::pair<QString, std::optional<QDateTime>>, IcsText> m_removedEvents; ///< by id and occurrence
};
