#include "platform/linux/activity/InferredActivity.h"
#include "support/Await.h"

#include <gtest/gtest.h>

namespace {
using Clock = std::chrono::steady_clock;

class ScriptedInputClock : public InputClock
{
public:
    std::optional<TimePoint> lastActivity() override { return isBusy ? std::nullopt : std::optional(m_last); }
    void watch() override { m_isWatching = true; }

    bool isBusy = false;

    void move()
    {
        m_last = Clock::now();
        if (std::exchange(m_isWatching, false))
            Q_EMIT activityDetected();
    }

private:
    TimePoint m_last;
    bool m_isWatching = false;
};
} // namespace

// When users dictate several sentences in a row, there's a space between them, but not if they have typed something in
// between.
TEST(InferredActivityTest, DistinguishesTypingFromShortcuts)
{
    auto* clock = new ScriptedInputClock;
    InferredActivity activity{std::unique_ptr<InputClock>(clock)};
    const auto dictate = [&] {
        clock->move();
        activity.noteChord(true);
        clock->move();
        const auto typed = activity.lastTyped();
        activity.noteChord(false);
        clock->move();
        await(sleepFor(320ms));
        return typed;
    };

    const auto before = Clock::now();
    dictate();
    EXPECT_LT(dictate(), before);
    EXPECT_LT(activity.lastTyped(), before);
    clock->isBusy = true;
    EXPECT_GE(activity.lastTyped(), before) << "it can't tell while the clock is busy";
    clock->isBusy = false;
    EXPECT_LT(activity.lastTyped(), before);

    clock->move();
    const auto typed = Clock::now();
    await(sleepFor(1100ms)); // any later, it could be one of the chord's own modifiers
    EXPECT_GE(dictate(), typed) << "there was no check between the two";
    clock->move();
    EXPECT_GT(activity.lastTyped(), typed);
}
