#include "platform/linux/activity/InferredActivity.h"

namespace {
using Clock = std::chrono::steady_clock;
} // namespace

InferredActivity::InferredActivity(std::unique_ptr<InputClock> clock)
    : m_clock(std::move(clock)), m_ignoredUntil(Clock::now())
{
    connect(m_clock.get(), &InputClock::activityDetected, this, &InferredActivity::noteActivity);
    m_clock->watch();
}

UserActivity::TimePoint InferredActivity::lastTyped()
{
    if (isQuorinActive())
        return m_lastTyped;
    const std::optional<TimePoint> lastInput = m_clock->lastActivity();
    if (!lastInput) // the desktop is busy. In a moment, it may report that nobody has typed
        return Clock::now();
    if (*lastInput > m_ignoredUntil)
        m_lastTyped = *lastInput;
    m_uncheckedActivity.reset();
    m_clock->watch();
    return m_lastTyped;
}

bool InferredActivity::mayHoldModifier()
{
    constexpr auto maxKeyInterval = 60ms; // the maximum between two keys of a chord
    const std::optional<TimePoint> lastInput = m_clock->lastActivity();
    return Clock::now() <= m_ignoredUntil && lastInput && Clock::now() - *lastInput <= maxKeyInterval;
}

void InferredActivity::noteChord(bool isHeld)
{
    if (isHeld)
        beginIgnoring(1s); // some of the chord's keys were pressed before this
    m_isChordHeld = isHeld;
    if (!isHeld)
        endIgnoring(300ms); // the other keys are released after the first one
}

void InferredActivity::noteOwnKeys(bool arePending)
{
    if (arePending)
        beginIgnoring(0ms);
    m_isPressingKeys = arePending;
    if (!arePending)
        endIgnoring(150ms); // for this long, some desktops report Quorin's keys as the user's
}

void InferredActivity::beginIgnoring(std::chrono::milliseconds ago)
{
    // The latest activity is already one of Quorin's keys. What the user did before that is only known from
    // `m_uncheckedActivity`.
    const TimePoint begin = Clock::now() - ago;
    if (!isQuorinActive() && m_uncheckedActivity && *m_uncheckedActivity < begin)
        m_lastTyped = begin;
}

void InferredActivity::endIgnoring(std::chrono::milliseconds rest)
{
    if (isQuorinActive())
        return;
    m_ignoredUntil = Clock::now() + rest;
    m_uncheckedActivity.reset();
    callAfter(rest, this, [this] { m_clock->watch(); });
}

void InferredActivity::noteActivity()
{
    if (isQuorinActive() || Clock::now() <= m_ignoredUntil)
        return; // `endIgnoring` makes the clock watch again
    m_uncheckedActivity = Clock::now();
}
