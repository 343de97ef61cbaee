#pragma once

#include "base/Task.h"

/// Remembers where the user was when they asked for something that takes a while. If they're working elsewhere when the
/// result is ready, it must not take the keyboard focus.
class Attention
{
public:
    /// Starts now, with the active window.
    Attention();

    /// Call this if the user needed until this moment to make the request, for example because they were speaking.
    void beginAt(std::chrono::steady_clock::time_point moment) { m_since = moment; }
    /// Whether the user is still waiting where they asked: the same window is active, and no key has been pressed since
    /// the request, or since the last click or answer in Quorin. False while they're pressing Quorin's next shortcut.
    bool isHeld() const;
    /// Waits for a pause in the user's typing, and until they have closed an open menu, which would receive Quorin's
    /// keys. Returns at once if no menu is open and they haven't pressed a key since the request.
    Task<> typingPaused(std::stop_token stop) const;

    /// Call this at startup. Otherwise, Quorin can't tell its own keys and clicks from those for other programs.
    static void follow();
    /// The user has closed a question, and is back where they were before.
    static void noteAnswer();
    static bool wasLastKeyInQuorin();
    /// Whether a key was pressed in Quorin within this time.
    static bool hadRecentInput(std::chrono::seconds period);
    /// Whether the user has typed in another program within this time, and hasn't clicked in Quorin since. With the
    /// default, a new window would catch their next keys. With a longer time, it would cover what they're writing.
    static bool isElsewhere(std::chrono::seconds period = 1s);

    quint32 window() const { return m_window; }
    std::chrono::steady_clock::time_point since() const { return m_since; }

private:
    quint32 m_window;
    std::chrono::steady_clock::time_point m_since;
};
