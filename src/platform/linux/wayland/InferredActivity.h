#pragma once

#include "platform/linux/wayland/InputClock.h"
#include "platform/linux/wayland/UserActivity.h"

/// For desktops that only tell when the user last did anything: whatever wasn't the pointer, one of Quorin's chords, or
/// a key that Quorin pressed, was typing.
class InferredActivity : public QObject, public UserActivity
{
    Q_OBJECT

public:
    explicit InferredActivity(std::unique_ptr<InputClock> clock);

    /// Rather too late than too early.
    TimePoint lastTyped() override;
    /// If they haven't moved the pointer there, they haven't clicked.
    TimePoint lastClicked(quint32 window) override;
    std::optional<uint> modifiers() const override { return m_clock->modifiers(); }
    std::optional<TimePoint> lastMoved() override { return m_clock->last(); }
    void noteChord(bool isHeld) override;
    void noteOwnKeys(bool areComing) override;

private:
    bool mayHoldModifier() override;
    bool isOwn() const { return m_isChordHeld || m_arePressing; }
    /// What comes from now on isn't typing, nor is what has come since a moment ago.
    void beginOwn(std::chrono::milliseconds ago);
    /// Nor is what comes in a moment.
    void endOwn(std::chrono::milliseconds rest);
    void noteMove();
    /// The shell may tell so only a moment later.
    bool wasPointer(TimePoint move) const;

    const std::unique_ptr<InputClock> m_clock;
    TimePoint m_typed;
    TimePoint m_typedBefore;          ///< if that turns out to have been the pointer
    std::optional<TimePoint> m_moved; ///< the first move since it was last looked at
    bool m_mayBeChord = true;         ///< it came with a modifier, or nobody tells
    bool m_isChordHeld = false;
    bool m_arePressing = false; ///< keys, for Quorin
    TimePoint m_ownEnd;
};
