/*
 * Declares a calendar that answers most requests by queueing them for a single thread, where the
 * shared CalendarFolder does the work. Only the check of the folder's path answers at once.
 */
#pragma once

#include "platform/Calendar.h"
#include "platform/linux/calendar/CalendarFolder.h"

/// Calendars in iCalendar files, as used by vdirsyncer and khal, or those of the desktop's calendar programs.
class LinuxCalendar : public Calendar
{
public:
    // Cleans the path, but doesn't expand it. Calendar::inFolder does that before.
    explicit LinuxCalendar(const QString& folder);

    std::optional<QString> problem() const override;
    Task<bool> hasCalendars() override;
    Task<QString> calendarNamed(QString name) override;
    Task<QStringList> calendarsForEvents() override;
    Task<QString> calendarOf(CalendarEvent event) override;
    Task<CalendarListing> events(QDateTime from, QDateTime to, QString calendarName) override;
    Task<QList<CalendarEvent>> unshownReminders(QDateTime from, QDateTime to,
                                                std::optional<QDateTime> otherCalendarsSince) override;
    Task<std::optional<CalendarEvent>> find(QString id) override;
    Task<std::optional<CalendarEvent>> current(CalendarEvent event) override;
    Task<CalendarEvent> add(CalendarEvent event, QString calendarName) override;
    Task<> checkChangeable(CalendarEvent event) override;
    Task<> change(CalendarEvent event, CalendarChange change) override;
    Task<> remove(CalendarEvent event) override;

private:
    // Must stay declared before m_folder, which is initialized from it: members are initialized in
    // the order of their declaration.
    const QString m_path;
    const std::shared_ptr<CalendarFolder> m_folder; ///< only used on the calendar thread
};
