#pragma once

#include "platform/linux/wayland/InputClock.h"

/// When the user last typed, as far as that can be told from when they did anything at all. The keys of Quorin's chords
/// and those that it presses itself are no typing, nor is a moved pointer where the shell tells of that.
class UserActivity : public QObject
{
    Q_OBJECT

public:
    using TimePoint = InputClock::TimePoint;

    static UserActivity& shared();

    explicit UserActivity(std::unique_ptr<InputClock> clock);

    /// Also a key of Quorin's.
    std::optional<TimePoint> lastMoved() { return m_clock->last(); }
    /// Rather too late than too early.
    TimePoint lastTyped();

    /// What comes from now on is no typing, nor is what has come since a moment ago.
    void beginOwn(std::chrono::milliseconds ago = 0ms);
    /// Nor is what comes in a moment.
    void endOwn(std::chrono::milliseconds rest);

    std::optional<uint> modifiers() { return m_clock->modifiers(); }
    /// Ends when the user holds no modifier, or after a second. One key of a chord goes up after the other.
    Task<> modifiersLeft();

private:
    void noteMove();
    /// The shell may tell so only a moment later.
    bool wasPointer(TimePoint move) const;

    const std::unique_ptr<InputClock> m_clock;
    TimePoint m_typed;
    TimePoint m_typedBefore;          ///< if that turns out to have been the pointer
    std::optional<TimePoint> m_moved; ///< the first move since it was last looked at
    bool m_mayBeChord = true;         ///< it came with a modifier, or nobody tells
    int m_own = 0;                    ///< of what is no typing, and goes on
    TimePoint m_ownEnd;
};
