#pragma once

#include "workflows/briefing/MeetingPrepService.h"
#include "workflows/scheduler/AutomationTrigger.h"
#include "workflows/scheduler/HandledMeetings.h"

#include <QSet>

class CalendarActionProvider;

/// Proposes the actions of timed triggers and has meetings briefed. It looks at the wall clock once a minute, and only
/// while there is something to wait for. Nothing of it is stored.
class AutomationScheduler : public QObject
{
public:
    static AutomationScheduler& shared();

    AutomationScheduler(Settings& settings, ActionCoordinator& coordinator, ChatController& chat, WallClock now);
    ~AutomationScheduler() override { shutDown(); }

    /// Runs whenever automation is on, from now on.
    void followSettings();
    /// Stops for good, and drops the briefings that are being made.
    void shutDown();

    const QList<AutomationTrigger>& allTriggers() const { return m_triggers; }
    void addTrigger(const AutomationTrigger& trigger);
    void removeTrigger(const QUuid& id);
    void setActive(const QUuid& id, bool isActive);

    /// What the timer calls: does all that has fallen due, unless Do Not Disturb holds it back for a later call. Ends
    /// when that is done; calls may overlap.
    Task<> catchUp();

private:
    void start();
    void stop();
    void installMeetingPrepIfNeeded();
    void scheduleNextLook();

    void queueDueTriggers();
    void processQueuedTriggers(std::vector<Task<>>& begun);
    Task<QList<CalendarEvent>> pollCalendarEvents();
    std::chrono::minutes lookAhead() const;

    Settings& m_settings;
    ActionCoordinator& m_coordinator;
    const WallClock m_now;
    MeetingPrepService m_meetingPrep;
    QTimer m_timer;
    std::stop_source m_ending;
    bool m_isRunning = false;

    QList<AutomationTrigger> m_triggers;
    QList<AutomationTrigger> m_queuedTriggers;      ///< due, each once however often its time has come
    QDateTime m_lastLook;                           ///< timed triggers have been dealt with up to here
    QSet<std::pair<QUuid, QDateTime>> m_firedTimes; ///< for a clock that is set back

    std::shared_ptr<CalendarActionProvider> m_calendarProvider; ///< only while briefings are on: it holds every event
    HandledMeetings m_meetings;
};
