#pragma once

#include "base/Task.h"
#include "platform/linux/CaretMoves.h"

#include <optional>

/// What the user does with the keyboard and the mouse, in any program, as far as this desktop tells.
class UserActivity
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    /// Ask for it each time: GNOME's extension can start later than Quorin.
    static UserActivity& shared();

    virtual ~UserActivity() = default;

    /// When they last pressed a key. Modifiers, Quorin's chords, and the keys that Quorin presses don't count.
    virtual TimePoint lastTyped() = 0;
    /// The same, including the shortcuts that copy or save. In a terminal, they do something else.
    virtual TimePoint lastKey() { return lastTyped(); }
    /// When they last clicked or tapped in this window.
    virtual TimePoint lastClicked(quint32 window) = 0;
    /// When they last typed there or moved the cursor. The latest moment there is if the desktop doesn't tell where.
    virtual TimePoint lastWorkedIn(const Application&) { return TimePoint::max(); }
    virtual CaretMoves movesIn(quint32 window) { return {.inText = lastClicked(window), .turn = lastTyped()}; }

    /// Shift, Ctrl, Alt, and Super as far as the user holds them, as bits. Nothing if the desktop doesn't tell.
    virtual std::optional<uint> modifiers() const = 0;
    /// When they last did anything at all, Quorin's chords and keys included. Nothing if the desktop doesn't tell.
    virtual std::optional<TimePoint> lastMoved() { return std::nullopt; }
    /// Ends when the user holds no modifier, or after a second.
    Task<> modifiersLeft();

    /// The user has pressed one of Quorin's chords, or has let go of it.
    virtual void noteChord(bool isHeld) = 0;
    /// Quorin begins to press keys, or has pressed them.
    virtual void noteOwnKeys(bool areComing) = 0;

private:
    virtual bool mayHoldModifier() { return modifiers().value_or(0) != 0; }
};
