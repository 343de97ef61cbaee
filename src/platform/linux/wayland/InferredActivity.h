#pragma once

#include "platform/linux/wayland/InputClock.h"
#include "platform/linux/wayland/UserActivity.h"

/// For desktops that only report when the user last did something. If that wasn't the pointer, one of Quorin's chords,
/// or a key that Quorin pressed, it counts as typing.
class InferredActivity : public QObject, public UserActivity
{
    Q_OBJECT

public:
    explicit InferredActivity(std::unique_ptr<InputClock> clock);

    /// If in doubt, this is too late rather than too early.
    TimePoint lastTyped() override;
    /// A click is only possible if the user has moved the pointer over the window.
    TimePoint lastClicked(quint32 window) override;
    std::optional<uint> modifiers() const override { return m_clock->modifiers(); }
    std::optional<TimePoint> lastMoved() override { return m_clock->last(); }
    void noteChord(bool isHeld) override;
    void noteOwnKeys(bool arePending) override;

private:
    bool mayHoldModifier() override;
    bool isOwn() const { return m_isChordHeld || m_isPressingKeys; }
    /// From now on, what the user does doesn't count as typing. Neither does what they did in the time before.
    void beginIgnoring(std::chrono::milliseconds ago);
    /// What follows within this time doesn't count as typing, either.
    void endIgnoring(std::chrono::milliseconds rest);
    void noteMove();
    /// The answer may only be right after a moment, because the shell reports the pointer later.
    bool wasPointer(TimePoint move) const;

    const std::unique_ptr<InputClock> m_clock;
    TimePoint m_typed;
    TimePoint m_typedBefore;          ///< used if `m_typed` turns out to have been the pointer
    std::optional<TimePoint> m_moved; ///< the first activity since it was last checked
    bool m_mayBeChord = true;         ///< there was a modifier with it, or the desktop doesn't report modifiers
    bool m_isChordHeld = false;
    bool m_isPressingKeys = false; ///< Quorin is pressing keys
    TimePoint m_ignoredUntil;
};
