#pragma once

#include "platform/Calendar.h"
#include "workflows/scheduler/WallClock.h"

class Settings;

/// Shows reminders, unless a calendar program already does.
class ReminderNotifier : public QObject
{
public:
    static ReminderNotifier& shared();

    ReminderNotifier(Settings& settings, WallClock now);

    /// Shows each reminder that has become due within the last week, but only once. Call this when there may be a new
    /// event.
    Task<> showDueReminders();

private:
    Settings& m_settings;
    const WallClock m_now;
    const QDateTime m_launchTime = m_now();
    const std::unique_ptr<Calendar> m_calendar;
    SingleShotTimer m_reminderTimer;
};
