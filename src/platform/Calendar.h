#pragma once

#include "base/Task.h"
#include "platform/CalendarEvent.h"

/// Changes to an event. Values that are set replace the event's own, and an empty string removes the current value.
struct CalendarChange
{
    std::optional<QString> title = {};
    std::optional<QDateTime> start = {};
    std::optional<QDateTime> end = {};
    std::optional<QString> location = {};
    std::optional<QString> notes = {};
    QList<QDateTime> reminders = {}; ///< added to the event's current reminders

    /// Whether the change would make a difference to the event.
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

    QList<CalendarEvent> events = {}; ///< earliest first
    bool isTruncated = false;         ///< there are more events than the limit
    QStringList unreadableFiles = {}; ///< by name; events in these files are missing
    QStringList calendars = {};       ///< the calendars that were searched, if there are no events
};

/// An invitation to an appointment, or a change to one, that a calendar program sent by email.
struct CalendarInvitation
{
    QString series = {}; ///< the same in all emails about the appointment
    QString id = {};     ///< different for each date of a series that is changed separately
    bool isCancelled = false;
    bool repeats = false;
    bool isChange = false;    ///< an earlier version was sent before this one
    CalendarEvent event = {}; ///< for a series, the next date; empty if it's canceled
};

/// The user's calendars. If a call fails, it throws an Error and changes nothing.
class Calendar
{
public:
    /// The calendars in this folder, which may start with "~/" and doesn't have to exist yet.
    static std::unique_ptr<Calendar> inFolder(const QString& folder);
    virtual ~Calendar() = default;
    /// Reads the iCalendar part of an email.
    static Task<std::optional<CalendarInvitation>> invitation(QByteArray part);

    /// A message for the user if they have a calendar program whose calendars Quorin can't access.
    static std::optional<QString> accessProblem();

    /// A message for the user if the calendars can't be used at all.
    virtual std::optional<QString> problem() const = 0;
    /// Whether there's a calendar, even an empty one.
    virtual Task<bool> hasCalendars() = 0;

    /// The full name of the calendar that new events should go to. Ignores case. If `name` is empty, there has to be
    /// only one calendar. Throws an Error with the available names if none matches, or if the user has to choose.
    virtual Task<QString> calendarNamed(QString name) = 0;
    /// The calendars that the user can choose from for new events.
    virtual Task<QStringList> calendarsForEvents() = 0;
    virtual Task<QString> calendarOf(CalendarEvent event) = 0;

    /// Every occurrence that overlaps this time. If the name is empty, includes all calendars.
    virtual Task<CalendarListing> events(QDateTime from, QDateTime to, QString calendarName) = 0;
    /// The events with a reminder that is due between these times and that no calendar program will show. Each event
    /// has only that reminder. Reminders from other programs' calendars are included only from `otherCalendarsSince`
    /// on.
    virtual Task<QList<CalendarEvent>> unshownReminders(QDateTime from, QDateTime to,
                                                        std::optional<QDateTime> otherCalendarsSince) = 0;
    /// The event with this ID. If the event repeats, returns the next occurrence.
    virtual Task<std::optional<CalendarEvent>> find(QString id) = 0;
    /// The current version of an event that was read earlier. Returns nothing if it's gone.
    virtual Task<std::optional<CalendarEvent>> current(CalendarEvent event) = 0;

    /// Adds an event with its title, times, location, notes, and reminders. `calendarName` works as in `calendarNamed`.
    /// If the event was removed earlier, it also gets back everything else that it had. Returns the event as it's now
    /// stored in the calendar.
    virtual Task<CalendarEvent> add(CalendarEvent event, QString calendarName) = 0;
    /// Throws the Error that `change` or `remove` would throw.
    virtual Task<> checkChangeable(CalendarEvent event) = 0;
    /// `change` and `remove` affect only this occurrence. They fail if the event has changed since it was read.
    virtual Task<> change(CalendarEvent event, CalendarChange change) = 0;
    virtual Task<> remove(CalendarEvent event) = 0;
};
