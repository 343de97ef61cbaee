#pragma once

#include "platform/Calendar.h"
#include "workflows/scheduler/WallClock.h"

class Settings;

/// Shows the reminders for which no calendar program does. Its timer waits for the next one.
class ReminderBell : public QObject
{
public:
    static ReminderBell& shared();

    ReminderBell(Settings& settings, WallClock now);

    /// Shows each that has fallen due since yesterday, once. To be called when an event may be new.
    Task<> ring();

private:
    Settings& m_settings;
    const WallClock m_now;
    const QDateTime m_begin = m_now();
    const std::unique_ptr<Calendar> m_calendar;
    QTimer m_timer;
};
