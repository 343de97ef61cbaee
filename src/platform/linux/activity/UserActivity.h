#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "platform/TextEnd.h"

#include <optional>

/// What the user does with the keyboard and the mouse in any program, as far as the desktop reports it.
class UserActivity
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    /// Call this each time instead of keeping the reference, because GNOME's extension may start later than Quorin.
    static UserActivity& shared();

    virtual ~UserActivity() = default;

    /// When the user last pressed a key. Modifiers, Quorin's chords, and the keys that Quorin presses don't count.
    virtual TimePoint lastTyped() = 0;
    /// Like `lastTyped`, but includes shortcuts that copy or save.
    virtual TimePoint lastKey() { return lastTyped(); }
    /// When the user last did something in this window that may have selected text: dragged the pointer, clicked twice,
    /// or pressed Ctrl+A or Shift with an arrow key. If they dragged it, that's when they started. The earliest
    /// possible time if the text can't be selected anymore, because they have typed there since.
    virtual TimePoint lastPossibleSelection(quint32) { return {}; }
    /// Like `lastPossibleSelection`, but without what often selects nothing, such as undoing a change or dragging a
    /// scroll bar.
    virtual TimePoint lastLikelySelection(quint32) { return {}; }
    /// Whether the user has typed or clicked in this window since they last selected text there, however soon.
    virtual bool isDeselected(quint32) { return false; }
    // See `KeyWatcher`. On Plasma, the X server reports the keys, so these are only the clicks.
    virtual TimePoint lastMoveIn(const Application&) { return {}; }
    virtual TimePoint lastMoveAround(const Application&) { return lastTyped(); }
    virtual TimePoint lastInputIn(const Application&) { return lastTyped(); }
    virtual TextEnd textBefore(const Application&) { return {}; }

    /// The bits for Shift, Ctrl, Alt, and Super, if the user holds them. Nothing if the desktop doesn't report them.
    virtual std::optional<uint> modifiers() const = 0;
    /// Whether the user is doing something right now that may turn out to be typing.
    virtual bool mayBeTyping() const { return false; }
    /// When the user last did anything at all, including Quorin's chords and keys. Nothing if the desktop doesn't
    /// report it.
    virtual std::optional<TimePoint> lastActivity() { return std::nullopt; }
    /// Waits until the user doesn't hold any modifiers, or has pressed Quorin's chord, but no longer than a second.
    Task<> modifiersReleased();

    /// The user has pressed or released one of Quorin's chords.
    virtual void noteChord(bool isHeld) = 0;
    /// Quorin is about to press one more key that isn't a modifier (`arePending`), or has pressed all its keys.
    virtual void noteOwnKeys(bool arePending) = 0;

private:
    virtual bool mayHoldModifier() { return modifiers().value_or(0) != 0; }
};
