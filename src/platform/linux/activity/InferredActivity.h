#pragma once

#include "platform/linux/activity/InputClock.h"
#include "platform/linux/activity/UserActivity.h"

/// For desktops that only report when the user last did something. Unless that was one of Quorin's chords, or a key
/// that Quorin pressed, it counts as typing.
class InferredActivity : public QObject, public UserActivity
{
public:
    explicit InferredActivity(std::unique_ptr<InputClock> clock);

    /// If in doubt, returns a time that is too late rather than too early.
    TimePoint lastTyped() override;
    std::optional<uint> modifiers() const override { return std::nullopt; }
    std::optional<TimePoint> lastActivity() override { return m_clock->lastActivity(); }
    void noteChord(bool isHeld) override;
    void noteOwnKeys(bool arePending) override;

private:
    bool mayHoldModifier() override;
    bool isQuorinActive() const { return m_isChordHeld || m_isPressingKeys; }
    /// From now on, the user's activity doesn't count as typing. Neither does their activity in the time `ago` before
    /// this call.
    void beginIgnoring(std::chrono::milliseconds ago);
    /// The user's activity within the time `rest` after this call doesn't count as typing, either.
    void endIgnoring(std::chrono::milliseconds rest);
    void noteActivity();

    const std::unique_ptr<InputClock> m_clock;
    TimePoint m_lastTyped;
    std::optional<TimePoint> m_uncheckedActivity; ///< the first activity since it was last checked
    bool m_isChordHeld = false;
    bool m_isPressingKeys = false; ///< Quorin is pressing keys
    TimePoint m_ignoredUntil;
};
