#pragma once

#include "workflows/briefing/MeetingPrepService.h"
#include "workflows/scheduler/AutomationTrigger.h"
#include "workflows/scheduler/HandledMeetings.h"

#include <QSet>

class CalendarActionProvider;

/// Proposes the actions of time-based triggers, and prepares briefings for meetings. Checks the clock at least once a
/// minute, but only if there's something to wait for. Triggers aren't stored.
class AutomationScheduler : public QObject
{
public:
    static AutomationScheduler& shared();

    AutomationScheduler(Settings& settings, ActionCoordinator& coordinator, ChatController& chat, WallClock now);
    ~AutomationScheduler() override { shutDown(); }

    /// From now on, runs whenever automation is turned on.
    void followSettings();
    /// Stops for good, and cancels briefings that are being prepared.
    void shutDown();

    const QList<AutomationTrigger>& allTriggers() const { return m_triggers; }
    void addTrigger(const AutomationTrigger& trigger);
    void removeTrigger(const QUuid& id);
    void setActive(const QUuid& id, bool isActive);

    /// Called by the timer. Does everything that is due, or postpones it to a later call while Do Not Disturb is on.
    /// Finishes when everything is done. Calls may overlap.
    Task<> catchUp();

private:
    void start();
    void stop();
    void installMeetingPrepIfNeeded();
    void scheduleNextCheck();

    void queueDueTriggers();
    void processQueuedTriggers(std::vector<Task<>>& startedTasks);
    Task<QList<CalendarEvent>> pollCalendarEvents();
    std::chrono::minutes calendarLookAhead() const;

    Settings& m_settings;
    ActionCoordinator& m_coordinator;
    const WallClock m_now;
    MeetingPrepService m_meetingPrep;
    SingleShotTimer m_checkTimer;
    std::stop_source m_shutdown;
    bool m_isRunning = false;

    QList<AutomationTrigger> m_triggers;
    QList<AutomationTrigger> m_queuedTriggers;      ///< due triggers; each is listed only once
    QDateTime m_lastCheck;                          ///< time-based triggers have been handled up to this time
    QSet<std::pair<QUuid, QDateTime>> m_firedTimes; ///< prevents repetitions if the clock is set back

    std::shared_ptr<CalendarActionProvider> m_calendarProvider; ///< null without briefings, to save memory
    HandledMeetings m_handledMeetings;
};
