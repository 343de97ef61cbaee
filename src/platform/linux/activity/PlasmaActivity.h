#pragma once

#include "platform/linux/activity/PossibleSelections.h"
#include "platform/linux/activity/ShellClicks.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/activity/WaylandInputClock.h"

class ShellWindows;
class X11Keyboard;

/// KWin reports the mouse, keys that are pressed with a modifier, and when the user does anything at all. If neither of
/// the first two explains an activity, it counts as typing.
class PlasmaActivity : public QObject, public UserActivity
{
public:
    PlasmaActivity(ShellWindows& windows, X11Keyboard& keyboard);

    /// Doesn't include what the X server reports in more detail: keys for X11 programs, and those that are pressed with
    /// a modifier.
    TimePoint lastTyped() override;
    TimePoint lastMoveAround(const Application& application) override { return m_clicks.lastAround(application); }
    /// Ignores letters, because scrolling looks the same.
    TimePoint lastPossibleSelection(quint32 window) override;
    TimePoint lastLikelySelection(quint32 window) override { return m_possibleSelections.lastLikelyIn(window); }
    std::optional<uint> modifiers() const override { return m_clock.modifiers(); }
    bool mayBeTyping() const override { return m_uncheckedMoments > 0 || TimePoint::clock::now() < m_activeUntil; }
    void noteChord(bool) override {} // the X server reports its keys
    void noteOwnKeys(bool arePending) override;

private:
    void noteActivityStart(TimePoint moment);
    void noteActivityEnd(TimePoint moment);
    /// Counts the activity at this moment as typing, unless something else explains it.
    void countAsTyping(TimePoint moment);
    /// Something other than typing has happened in this time.
    void explain(TimePoint from, TimePoint to);

    ShellWindows& m_windows;
    X11Keyboard& m_keyboard;
    WaylandInputClock m_clock;

    struct Span
    {
        TimePoint from;
        TimePoint to;
    };
    QList<Span> m_explainedTimes; ///< in the last few seconds
    int m_uncheckedMoments = 0;   ///< by `countAsTyping`
    TimePoint m_lastTyped;
    TimePoint m_activityStart;                   ///< when the current or last activity started
    TimePoint m_activeUntil;                     ///< at the latest, if the user is active
    TimePoint m_ownKeysSince = TimePoint::max(); ///< when Quorin started to press keys

    ShellClicks m_clicks;
    PossibleSelections m_possibleSelections;
};
