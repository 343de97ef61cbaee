#include "platform/linux/wayland/InferredActivity.h"

#include "platform/linux/wayland/ShellWindows.h"

namespace {
using Clock = std::chrono::steady_clock;

constexpr auto pointerDelay = 250ms;
} // namespace

InferredActivity::InferredActivity(std::unique_ptr<InputClock> clock)
    : m_clock(std::move(clock)), m_ignoredUntil(Clock::now())
{
    connect(m_clock.get(), &InputClock::moved, this, &InferredActivity::noteMove);
    m_clock->watch();
}

bool InferredActivity::wasPointer(TimePoint move) const
{
    return std::chrono::abs(ShellWindows::shared().lastPointerUse() - move) < pointerDelay;
}

UserActivity::TimePoint InferredActivity::lastTyped()
{
    if (wasPointer(m_typed))
        m_typed = m_typedBefore;
    if (isOwn())
        return m_typed;
    const std::optional<TimePoint> moved = m_clock->last();
    if (!moved) // the desktop is busy. In a moment, it may report that nobody has typed
        return Clock::now();
    const bool hasTyped = m_moved && !wasPointer(*m_moved);
    if (*moved > m_ignoredUntil && (hasTyped || !wasPointer(*moved))) {
        m_typedBefore = hasTyped ? *m_moved : m_typed;
        m_typed = *moved;
    }
    m_moved.reset();
    m_clock->watch();
    return m_typed;
}

UserActivity::TimePoint InferredActivity::lastClicked(quint32 window)
{
    return ShellWindows::shared().lastPointerUse(window);
}

bool InferredActivity::mayHoldModifier()
{
    if (const std::optional<uint> held = modifiers())
        return *held != 0;
    constexpr auto apart = 60ms; // the maximum between two keys of a chord
    const std::optional<TimePoint> moved = m_clock->last();
    return Clock::now() <= m_ignoredUntil && moved && Clock::now() - *moved <= apart;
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
    // The latest activity is already one of Quorin's keys. What the user did before that is only known from `m_moved`.
    const TimePoint begin = Clock::now() - ago;
    if (!isOwn() && m_moved && (*m_moved < begin || !m_mayBeChord) && !wasPointer(*m_moved)) {
        m_typedBefore = *m_moved;
        m_typed = std::max(begin, *m_moved);
    }
}

void InferredActivity::endIgnoring(std::chrono::milliseconds rest)
{
    if (isOwn())
        return;
    m_ignoredUntil = Clock::now() + rest;
    m_moved.reset();
    callAfter(rest, this, [this] { m_clock->watch(); });
}

void InferredActivity::noteMove()
{
    if (isOwn() || Clock::now() <= m_ignoredUntil)
        return; // `endIgnoring` makes the clock watch again
    m_moved = Clock::now();
    m_mayBeChord = modifiers() != 0U;
    callAfter(pointerDelay, this, [this, move = *m_moved] {
        if (m_moved != move || !wasPointer(move))
            return;
        m_moved.reset();
        m_clock->watch();
    });
}
