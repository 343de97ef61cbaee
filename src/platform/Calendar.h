#pragma once

#include "base/Task.h"
#include "platform/CalendarEvent.h"

/// What is set replaces the event's own; an empty text removes it.
struct CalendarChange
{
    std::optional<QString> title = {};
    std::optional<QDateTime> start = {};
    std::optional<QDateTime> end = {};
    std::optional<QString> location = {};
    std::optional<QString> notes = {};
    QList<QDateTime> reminders = {}; ///< beside those that it has

    /// Whether the event would be any different.
    bool changes(const CalendarEvent& event) const
    {
        const auto differs = [](const auto& wanted, const auto& own) { return wanted && *wanted != own; };
        return differs(title, event.title) || differs(start, event.start) || differs(end, event.end) ||
               differs(location, event.location) || differs(notes, event.notes) || !reminders.isEmpty();
    }
};

struct CalendarListing
{
    static constexpr qsizetype limit = 500;

    QList<CalendarEvent> events = {}; ///< the earliest first
    bool isCutShort = false;          ///< there are more than the limit
    QStringList unreadableFiles = {}; ///< by name; their events are missing
    QStringList calendars = {};       ///< those that were looked at, when there are no events
};

/// What a calendar program says in a mail about an appointment.
struct CalendarInvitation
{
    QString series = {}; ///< the same in all mails about the appointment
    QString id = {};     ///< another one for each single date of a series that changes
    bool isCancelled = false;
    bool repeats = false;
    bool isChange = false;    ///< an earlier version was sent before
    CalendarEvent event = {}; ///< of a series the next date; empty when it is cancelled
};

/// The user's calendars. What fails throws an Error and has changed nothing.
class Calendar
{
public:
    /// The calendars that lie in this folder, which needn't exist yet. It may begin with "~/".
    static std::unique_ptr<Calendar> inFolder(const QString& folder);
    virtual ~Calendar() = default;
    /// Reads the iCalendar part of a mail.
    static Task<std::optional<CalendarInvitation>> invitation(QByteArray part);

    /// What the user should know where a calendar program of theirs has calendars that can't be reached.
    static std::optional<QString> outOfReach();

    /// Why the calendars can't be used at all, in words for the user.
    virtual std::optional<QString> problem() const = 0;
    /// Whether there is any, even an empty one.
    virtual Task<bool> hasCalendars() = 0;

    /// The full name of the calendar for new events that is called so in any letter case; without a name, of the only
    /// one that there is. Throws an Error that tells which ones there are when none fits, or the user has to choose.
    virtual Task<QString> calendarNamed(QString name) = 0;
    /// Those among which the user can choose for new events.
    virtual Task<QStringList> calendarsForEvents() = 0;
    virtual Task<QString> calendarOf(CalendarEvent event) = 0;

    /// Every occurrence that overlaps the time, in the calendar of that name or, without one, in all.
    virtual Task<CalendarListing> events(QDateTime from, QDateTime to, QString calendarName) = 0;
    /// The events between whose times a reminder falls due that no calendar program shows, with that one reminder. For
    /// the calendars of other programs it counts only from `sinceInOthers` on.
    virtual Task<QList<CalendarEvent>> unheard(QDateTime from, QDateTime to,
                                               std::optional<QDateTime> sinceInOthers) = 0;
    /// The event with this id; of a repeating one the next occurrence.
    virtual Task<std::optional<CalendarEvent>> find(QString id) = 0;
    /// An event that was read earlier, as it is now; nothing when it is gone.
    virtual Task<std::optional<CalendarEvent>> current(CalendarEvent event) = 0;

    /// Takes title, times, location, notes and reminders, and a name as `calendarNamed` does. An event that was removed
    /// before has all else again that it had. Returns the event as it is read from now on.
    virtual Task<CalendarEvent> add(CalendarEvent event, QString calendarName) = 0;
    /// Throws what `change` and `remove` would fail at.
    virtual Task<> checkChangeable(CalendarEvent event) = 0;
    /// `change` and `remove` touch only this occurrence, and fail when it is no longer as it was read.
    virtual Task<> change(CalendarEvent event, CalendarChange change) = 0;
    virtual Task<> remove(CalendarEvent event) = 0;
};
