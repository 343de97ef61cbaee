#pragma once

#include "platform/Calendar.h"
#include "platform/linux/calendar/FolderChanges.h"
#include "platform/linux/calendar/IcsFile.h"
#include "platform/linux/calendar/IcsText.h"

#include <map>

/// The calendars in a folder: each folder of `.ics` files and each single `.ics` file is one. It makes the promises of
/// `Calendar`, but blocks, and belongs to one thread.
class CalendarFolder
{
public:
    explicit CalendarFolder(QString path) : m_path(std::move(path)) {}

    bool hasCalendars() const { return !calendarsIn(m_path).isEmpty(); }
    QString calendarNamed(const QString& name) { return placeFor(name).name; }
    QStringList calendarsForEvents();
    QString calendarOf(const CalendarEvent& event) const;
    CalendarListing events(const QDateTime& from, const QDateTime& to, const QString& calendarName);
    std::optional<CalendarEvent> find(const QString& id);
    std::optional<CalendarEvent> current(const CalendarEvent& event);

    CalendarEvent add(CalendarEvent event, const QString& calendarName);
    void change(const CalendarEvent& event, const CalendarChange& change);
    void remove(const CalendarEvent& event);

private:
    struct Place
    {
        QString name;     ///< as calendar programs show it; where several share it, where it lies
        QString fileName; ///< without its ending
        QString path;
        bool isFolder = false;
    };

    struct Parsed
    {
        std::array<qint64, 3> stamp = {}; ///< inode, size and time of the last change
        std::optional<IcsFile> file = {}; ///< nothing when it can't be read
        bool isWatched = false;           ///< its folder hears of every change: it is no link, and has no second name
    };

    static QList<Place> calendarsIn(const QString& folder, bool looksDeeper = true);
    static QString listOf(const QList<Place>& calendars);
    QList<Place> calendars() const;
    Place named(const QString& name) const;
    std::optional<Place> placeOf(const CalendarEvent& event) const;
    Place placeFor(const QString& name);
    /// Those that keep what is entered in them.
    QList<Place> open(QList<Place> calendars);
    /// Throws if the next synchronisation would undo every change in this calendar.
    void checkKeepsChanges(const std::optional<Place>& calendar);
    /// Takes back the removal of an occurrence, with what is wanted to be different. False when its series has changed.
    bool putBack(const CalendarEvent& wanted, const IcsText& removed);
    /// False without any event.
    bool holdsOnly(const Place& calendar, bool (*isSuch)(const IcsEvent& event));
    /// Hands over each file of these calendars, and returns the names of those that can't be read.
    QStringList forEachFile(const QList<Place>& calendars, const std::function<void(const IcsFile&)>& use);
    /// Parses the file only if it has changed since the last time.
    const std::optional<IcsFile>& parsed(const QString& path, bool isFolderUnchanged = false);

    const QString m_path;
    QHash<QString, Parsed> m_parsed;
    FolderChanges m_changes;
    std::map<std::pair<QString, std::optional<QDateTime>>, IcsText> m_removed; ///< by id and occurrence
};
