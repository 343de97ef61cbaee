/*
 * A single timer drives this code: each timeout runs catchUp(), which queues the trigger times
 * that have passed, sets the timer again, looks for upcoming meetings, and then starts actions and
 * briefings. Due triggers stay in the queue until they fire, so Do Not Disturb delays them without
 * losing them. Before the list of triggers changes, the time up to now is settled with the old
 * list. Calls of catchUp() may overlap, so each trigger leaves the queue, and each meeting is
 * claimed, before its task is created.
 */
#include "workflows/scheduler/AutomationScheduler.h"

#include "actions/ActionCoordinator.h"
#include "actions/calendar/CalendarActionProvider.h"
#include "base/Error.h"
#include "base/Log.h"
#include "chat/ChatController.h"
#include "config/Settings.h"
#include "platform/Notifier.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
// Takes the trigger by value, because the queue it comes from may be gone while the coroutine
// waits.
Task<> fireTrigger(AutomationTrigger trigger, ActionCoordinator* coordinator)
{
    co_await coordinator->propose(trigger.actionTemplate); // the result is in the audit log
}
} // namespace

AutomationScheduler& AutomationScheduler::shared()
{
    // Never deleted, so the destructor doesn't run at exit. Only an explicit shutDown() cancels
    // its briefings.
    static auto* const instance =
        new AutomationScheduler(Settings::shared(), ActionCoordinator::shared(), ChatController::shared(),
                                [] { return QDateTime::currentDateTimeUtc(); });
    return *instance;
}

AutomationScheduler::AutomationScheduler(Settings& settings, ActionCoordinator& coordinator, ChatController& chat,
                                         WallClock now)
    : m_settings(settings), m_coordinator(coordinator), m_now(now), m_meetingPrep(settings, coordinator, chat, now),
      m_checkTimer(this)
{
    m_checkTimer.setTimerType(Qt::PreciseTimer); // a coarse timer may be up to three seconds late
    connect(&m_checkTimer, &QTimer::timeout, this, [this] { ::start(catchUp(), "handling what's due"); });
}

void AutomationScheduler::followSettings()
{
    const auto startOrStop = [this] { m_settings.automationEnabled() ? start() : stop(); };
    startOrStop();
    m_settings.automationEnabled.whenChanged(this, startOrStop);

    const auto checkAgain = [this] {
        m_calendarProvider = m_settings.meetingPrepEnabled() ? m_calendarProvider : nullptr;
        if (m_isRunning)
            m_checkTimer.start(0);
    };
    m_settings.meetingPrepEnabled.whenChanged(this, checkAgain);
    m_settings.meetingPrepMinutesBefore.whenChanged(this, checkAgain);
}

void AutomationScheduler::start()
{
    if (m_isRunning || m_shutdown.stop_requested())
        return;
    m_isRunning = true;
    // Must be set before the installation, which queues whatever is due since the last check.
    // Times that passed while automation was off are skipped: if it's turned on at 9:05, a daily
    // 9:00 trigger waits until tomorrow.
    m_lastCheck = m_now();
    installMeetingPrepIfNeeded();
    m_checkTimer.start(0);
}

void AutomationScheduler::stop()
{
    m_isRunning = false;
    m_checkTimer.stop();
    m_calendarProvider.reset();
}

void AutomationScheduler::shutDown()
{
    stop();
    m_shutdown.request_stop();
}

void AutomationScheduler::installMeetingPrepIfNeeded()
{
    if (std::ranges::any_of(m_triggers, &AutomationTrigger::reminder))
        return;
    addTrigger(AutomationTrigger::calendarPrep());
    logLine(u"[Quorin-MeetingPrep] Installed built-in Meeting Prep trigger"_s);
}

void AutomationScheduler::addTrigger(const AutomationTrigger& trigger)
{
    queueDueTriggers(); // a new trigger must not fire for a time before it was added
    m_triggers << trigger;
    scheduleNextCheck();
}

void AutomationScheduler::removeTrigger(const QUuid& id)
{
    setActive(id, false);
    m_triggers.removeIf([&](const AutomationTrigger& trigger) { return trigger.id == id; });
}

void AutomationScheduler::setActive(const QUuid& id, bool isActive)
{
    // Has to precede the change. Turning a trigger on then doesn't fire the times it missed while
    // it was off. If it's being turned off, what was queued for it is removed again below.
    queueDueTriggers();
    if (const auto found = std::ranges::find(m_triggers, id, &AutomationTrigger::id); found != m_triggers.end())
        found->isActive = isActive;
    m_queuedTriggers.removeIf([&](const AutomationTrigger& trigger) { return !isActive && trigger.id == id; });
    scheduleNextCheck();
}

/// Waits a minute at most, because timers don't notice when the computer sleeps or the clock is set.
void AutomationScheduler::scheduleNextCheck()
{
    std::chrono::milliseconds wait = 1min;
    // Meetings have no fire date here, and queued triggers may be waiting for Do Not Disturb to
    // end, so both need regular checks.
    bool hasSchedule = m_settings.meetingPrepEnabled() || !m_queuedTriggers.isEmpty();
    for (const AutomationTrigger& trigger : std::as_const(m_triggers)) {
        const auto nextFireDate =
            trigger.isActive && trigger.schedule() ? trigger.schedule()->nextFireDate(m_lastCheck) : std::nullopt;
        hasSchedule |= nextFireDate.has_value();
        // The limit shrinks with each trigger, so the earliest wins: 40 s and then 25 s leave 25
        // s. An overdue time gives 0.
        if (nextFireDate)
            wait = std::clamp(std::chrono::milliseconds(m_now().msecsTo(*nextFireDate)), 0ms, wait);
    }
    if (m_isRunning && hasSchedule)
        m_checkTimer.start(wait);
    else
        m_checkTimer.stop();
}

Task<> AutomationScheduler::catchUp()
{
    // This token outlives the scheduler, which may be destroyed during a wait. After each wait, it
    // must be tested before any member is used.
    const std::stop_token ending = m_shutdown.get_token();
    queueDueTriggers();
    // Comes before the first wait, so that a slow calendar doesn't hold up the next check.
    scheduleNextCheck();
    if (!m_isRunning)
        co_return;
    const QList<CalendarEvent> meetings = co_await pollCalendarEvents();
    if (ending.stop_requested() || (meetings.isEmpty() && m_queuedTriggers.isEmpty()))
        co_return;
    // If a briefing is held back, its meeting isn't marked as handled, so it comes up again every minute until the
    // meeting is over.
    if (co_await Notifier::shared().isDoNotDisturbOn() || ending.stop_requested() || !m_isRunning)
        co_return;

    std::vector<Task<>> startedTasks;
    processQueuedTriggers(startedTasks);
    for (const CalendarEvent& meeting : meetings) {
        // The setting may have changed during the waits. It's tested first, because claim() marks
        // the meeting as handled. If an overlapping call found the same meeting, only the first
        // claim succeeds.
        if (m_settings.meetingPrepEnabled() && m_handledMeetings.claim(meeting)) {
            logLine(u"Triggering briefing for event: one of %1 due"_s.arg(meetings.size()));
            startedTasks.push_back(m_meetingPrep.prepareBriefingAndPresent(meeting, ending));
        }
    }
    for (Task<>& task : startedTasks)
        co_await task;
}

void AutomationScheduler::queueDueTriggers()
{
    const QDateTime now = m_now();
    // Each check covers the times after the previous one, up to and including now. If the clock
    // was set back, that range is empty, and later checks pass the same times again.
    const QDateTime since = std::exchange(m_lastCheck, now);
    for (const AutomationTrigger& trigger : std::as_const(m_triggers)) {
        const TimeSchedule* const schedule = m_isRunning && trigger.isActive ? trigger.schedule() : nullptr;
        if (!schedule)
            continue;
        // Several times may be due after a long sleep. If a daily 9:00 trigger was last checked on
        // Saturday at 8:00 and it's now Monday at 10:00, three times are recorded, but the trigger
        // is queued once.
        for (auto due = schedule->nextFireDate(since); due && *due <= now; due = schedule->nextFireDate(*due)) {
            if (!m_firedTimes.contains({trigger.id, *due}) && !m_queuedTriggers.contains(trigger))
                m_queuedTriggers << trigger;
            m_firedTimes.insert({trigger.id, *due});
        }
    }
}

void AutomationScheduler::processQueuedTriggers(std::vector<Task<>>& startedTasks)
{
    // Emptying the queue first keeps an overlapping call from firing the same triggers.
    for (const AutomationTrigger& trigger : std::exchange(m_queuedTriggers, {}))
        startedTasks.push_back(fireTrigger(trigger, &m_coordinator));
}

Task<QList<CalendarEvent>> AutomationScheduler::pollCalendarEvents()
{
    const std::stop_token ending = m_shutdown.get_token();
    if (!m_settings.meetingPrepEnabled())
        co_return {};
    if (!m_calendarProvider)
        m_calendarProvider = std::make_shared<CalendarActionProvider>(Calendar::inFolder(m_settings.calendarFolder()));
    // stop() or a changed setting may reset the member during the waits below. This reference
    // keeps the provider alive.
    const std::shared_ptr<CalendarActionProvider> provider = m_calendarProvider;
    try {
        if (co_await m_coordinator.forbids(AutomationTrigger::calendarPrep().actionTemplate) || ending.stop_requested())
            co_return {};
        const QDateTime now = m_now();
        const QList<CalendarEvent> events = co_await provider->readUpcomingEvents(calendarLookAhead(), now);
        co_return ending.stop_requested() ? QList<CalendarEvent>() : m_handledMeetings.unhandledAmong(events, now);
    } catch (const Error&) {
        // Counts as having no meetings, so queued triggers can still fire, and a later check tries
        // the calendar again.
        logLine(u"The calendar or the policies couldn't be read"_s);
        co_return {};
    }
}

std::chrono::minutes AutomationScheduler::calendarLookAhead() const
{
    const auto reminderTrigger = std::ranges::find_if(
        m_triggers, [](const AutomationTrigger& trigger) { return trigger.isActive && trigger.reminder(); });
    // The setting replaces the built-in trigger's own 10 minutes, and also applies if no reminder
    // trigger is active. Any other trigger that comes first uses its own number.
    const bool followsSetting =
        reminderTrigger == m_triggers.end() || reminderTrigger->id == AutomationTrigger::calendarPrep().id;
    const int minutes =
        followsSetting ? m_settings.meetingPrepMinutesBefore() : reminderTrigger->reminder()->minutesBefore;
    return std::chrono::minutes(std::max(minutes, 0));
}
