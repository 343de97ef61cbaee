#include "platform/linux/activity/PlasmaActivity.h"

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <algorithm>

namespace {
using Clock = std::chrono::steady_clock;

/// On a busy computer, KWin and the X server may report the same event this far apart.
constexpr auto reportTolerance = 120ms;
/// How long to wait until everything has been reported. While the pointer moves, KWin's script reports it every 200 ms.
constexpr auto patience = 300ms;
} // namespace

PlasmaActivity::PlasmaActivity(ShellWindows& windows, X11Keyboard& keyboard)
    : m_windows(windows), m_keyboard(keyboard), m_clicks(windows), m_possibleSelections(keyboard)
{
    connect(&m_clock, &WaylandInputClock::activityStarted, this, &PlasmaActivity::noteActivityStart);
    connect(&m_clock, &WaylandInputClock::activityEnded, this, &PlasmaActivity::noteActivityEnd);
    // If a Wayland window has become active since a key was pressed, the X server isn't told when it's released.
    connect(&m_clock, &WaylandInputClock::modifiersReleased, &keyboard, &X11Keyboard::forgetReleased);
    const auto explainNow = [this] { explain(Clock::now(), Clock::now()); };
    connect(&keyboard, &X11Keyboard::heldChanged, this, explainNow);
    connect(&keyboard, &X11Keyboard::buttonPressed, this, explainNow);
    connect(&windows, &ShellWindows::pointerUsed, this, [this](TimePoint moment) { explain(moment, moment); });
    connect(&keyboard, &X11Keyboard::keyPressed, this, [this](quint8 key) {
        m_possibleSelections.noteKey(m_windows.front().value_or(ShellWindows::Window()).id, key);
    });
    connect(&windows, &ShellWindows::clicked, this, [this](quint32 window) {
        m_possibleSelections.noteClick();
        if (m_possibleSelections.isSearching() || m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R}))
            m_possibleSelections.note(window, Clock::now(), false);
    });
    connect(&m_clicks, &ShellClicks::maybeSelected, this,
            [this](quint32 window, TimePoint moment) { m_possibleSelections.note(window, moment, false); });
}

UserActivity::TimePoint PlasmaActivity::lastTyped()
{
    const bool isTyping = m_activeUntil > TimePoint() && m_lastTyped >= m_activityStart;
    return isTyping ? std::min(Clock::now(), m_activeUntil) : m_lastTyped;
}

UserActivity::TimePoint PlasmaActivity::lastPossibleSelection(quint32 window)
{
    // If KWin doesn't report clicks, each use of the mouse may have selected text.
    const TimePoint pointed = m_windows.reportsClicks() ? TimePoint() : m_windows.lastPointerUse(window);
    return std::max(m_possibleSelections.lastIn(window), pointed);
}

void PlasmaActivity::noteOwnKeys(bool arePending)
{
    if (!arePending)
        explain(m_ownKeysSince, Clock::now());
    m_ownKeysSince = arePending ? Clock::now() : TimePoint::max();
}

void PlasmaActivity::noteActivityStart(TimePoint moment)
{
    // It lasts until the next pause. But if users type fast, there's none, and if a program keeps the screen on, KWin
    // doesn't report any, so limit the time.
    m_activityStart = moment;
    m_activeUntil = moment + 5s;
    countAsTyping(moment);
}

void PlasmaActivity::noteActivityEnd(TimePoint moment)
{
    if (std::exchange(m_activeUntil, {}) == TimePoint()) // the first pause is reported when the watch begins
        return;
    if (m_lastTyped >= m_activityStart)
        m_lastTyped = std::max(m_lastTyped, moment);
    else
        countAsTyping(moment);
}

void PlasmaActivity::countAsTyping(TimePoint moment)
{
    ++m_uncheckedMoments;
    callAfter(patience, this, [this, moment] {
        --m_uncheckedMoments;
        const bool isExplained = std::ranges::any_of(m_explainedTimes, [moment](const Span& span) {
            return moment > span.from - reportTolerance && moment < span.to + reportTolerance;
        });
        if (!isExplained && moment < m_ownKeysSince)
            m_lastTyped = std::max(m_lastTyped, moment);
    });
}

void PlasmaActivity::explain(TimePoint from, TimePoint to)
{
    const TimePoint oldestKept = Clock::now() - 2s;
    m_explainedTimes.removeIf([oldestKept](const Span& span) { return span.to < oldestKept; });
    m_explainedTimes.append({from, to});
}
