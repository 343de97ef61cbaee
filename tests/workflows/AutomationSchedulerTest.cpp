/*
 * Moves a simulated clock and counts audit entries to see when the scheduler acts. Minutes count
 * from nine o'clock, so the trigger at ten is due at minute 60.
 */
#include "workflows/Scheduling.h"

namespace {
constexpr int day = 24 * 60;

struct AutomationSchedulerTest : Scheduling
{
    const AutomationTrigger atTen{
        .triggerType = TimeSchedule{.hour = 10},
        .actionTemplate = {.provider = ActionProviderType::calendar, .actionType = ActionType::read}};

    // Returns the total so far, so an unchanged number means that nothing new ran.
    qsizetype firedAt(int minutes)
    {
        at(minutes);
        return await(audit.loadAll()).size();
    }
};
} // namespace

TEST_F(AutomationSchedulerTest, ClockChangesNeverRepeatActions)
{
    scheduler.addTrigger(atTen);
    EXPECT_EQ(firedAt(59), 0);
    EXPECT_EQ(firedAt(60), 1);
    EXPECT_EQ(firedAt(30), 1); // the clock was set back
    EXPECT_EQ(firedAt(61), 1);
    // Three missed days lead to one action, not three.
    EXPECT_EQ(firedAt(3 * day + 90), 2); // three days passed while the computer was asleep
    EXPECT_EQ(firedAt(3 * day + 91), 2);

    settings.automationEnabled.set(false);
    EXPECT_EQ(firedAt(4 * day + 90), 2);
    // By now ten o'clock has passed on this day too; switching automation on makes up for neither
    // day.
    now = now.addDays(1);
    settings.automationEnabled.set(true);
    EXPECT_EQ(firedAt(5 * day + 91), 2);
    EXPECT_EQ(scheduler.allTriggers(), (QList{AutomationTrigger::calendarPrep(), atTen}));
}

TEST_F(AutomationSchedulerTest, DelaysActionsDuringDoNotDisturb)
{
    scheduler.addTrigger(atTen);
    notifier->isDoNotDisturbSet = true;
    EXPECT_EQ(firedAt(59), 0);
    // The state is only queried when an action is due.
    EXPECT_EQ(notifier->doNotDisturbChecks, 0);
    EXPECT_EQ(firedAt(60), 0);
    EXPECT_EQ(firedAt(day + 60), 0);
    notifier->isDoNotDisturbSet = false;
    // Two delayed days result in a single action.
    EXPECT_EQ(firedAt(day + 61), 1);
    EXPECT_EQ(firedAt(day + 62), 1);
}

TEST_F(AutomationSchedulerTest, RunsItsTimerOnlyWhenNeeded)
{
    at(0);
    EXPECT_FALSE(timer().isActive());
    settings.screenContextEnabled.set(true);
    EXPECT_FALSE(timer().isActive());

    settings.meetingPrepEnabled.set(true);
    EXPECT_TRUE(timer().isActive());
    at(1);
    EXPECT_EQ(timer().intervalAsDuration(), 1min);
    settings.meetingPrepEnabled.set(false);
    at(2);
    EXPECT_FALSE(timer().isActive());

    // Ten seconds before ten, the timer waits just those ten seconds instead of a full minute.
    now = morning.addSecs(3590);
    scheduler.addTrigger(atTen);
    EXPECT_EQ(timer().intervalAsDuration(), 10s);
    scheduler.removeTrigger(atTen.id);
    EXPECT_FALSE(timer().isActive());
}
