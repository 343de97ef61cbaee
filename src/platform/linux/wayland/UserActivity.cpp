#include "platform/linux/wayland/UserActivity.h"

#include "platform/linux/Session.h"
#include "platform/linux/wayland/GnomeInputClock.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/WaylandInputClock.h"

namespace {
using Clock = std::chrono::steady_clock;

constexpr auto pointerDelay = 250ms;
} // namespace

UserActivity& UserActivity::shared()
{
    static auto* const instance = [] {
        if (session() == Session::gnome)
            return new UserActivity(std::make_unique<GnomeInputClock>());
        return new UserActivity(std::make_unique<WaylandInputClock>());
    }();
    return *instance;
}

UserActivity::UserActivity(std::unique_ptr<InputClock> clock) : m_clock(std::move(clock)), m_ownEnd(Clock::now())
{
    connect(m_clock.get(), &InputClock::moved, this, &UserActivity::noteMove);
    m_clock->watch();
}

bool UserActivity::wasPointer(TimePoint move) const
{
    return std::chrono::abs(ShellWindows::shared().lastPointed() - move) < pointerDelay;
}

UserActivity::TimePoint UserActivity::lastTyped()
{
    if (wasPointer(m_typed))
        m_typed = m_typedBefore;
    if (m_own > 0)
        return m_typed;
    const std::optional<TimePoint> moved = m_clock->last();
    if (!moved) // the desktop is busy, and may tell a moment later that nobody did
        return Clock::now();
    const bool hasTyped = m_moved && !wasPointer(*m_moved);
    if (*moved > m_ownEnd && (hasTyped || !wasPointer(*moved))) {
        m_typedBefore = hasTyped ? *m_moved : m_typed;
        m_typed = *moved;
    }
    m_moved.reset();
    m_clock->watch();
    return m_typed;
}

void UserActivity::beginOwn(std::chrono::milliseconds ago)
{
    // The newest is a key of Quorin's by now. Of what was typed before, only the first is known.
    const TimePoint begin = Clock::now() - ago;
    if (m_own++ == 0 && m_moved && (*m_moved < begin || !m_mayBeChord) && !wasPointer(*m_moved)) {
        m_typedBefore = *m_moved;
        m_typed = std::max(begin, *m_moved);
    }
}

void UserActivity::endOwn(std::chrono::milliseconds rest)
{
    if (--m_own > 0)
        return;
    m_ownEnd = Clock::now() + rest;
    m_moved.reset();
    callAfter(rest, this, [this] { m_clock->watch(); });
}

Task<> UserActivity::modifiersLeft()
{
    constexpr auto apart = 60ms; // between two keys of a chord
    for (const TimePoint end = Clock::now() + 1s; Clock::now() < end; co_await sleepFor(5ms)) {
        const std::optional<uint> held = modifiers();
        if (held == 0U)
            co_return;
        const std::optional<TimePoint> moved = held ? std::nullopt : m_clock->last();
        if (!held && (Clock::now() > m_ownEnd || !moved || Clock::now() - *moved > apart))
            co_return;
    }
}

void UserActivity::noteMove()
{
    if (m_own > 0 || Clock::now() <= m_ownEnd)
        return; // watched again at its end
    m_moved = Clock::now();
    m_mayBeChord = modifiers() != 0U;
    callAfter(pointerDelay, this, [this, move = *m_moved] {
        if (m_moved != move || !wasPointer(move))
            return;
        m_moved.reset();
        m_clock->watch();
    });
}
