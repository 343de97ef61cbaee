#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>

/// Remembers where the user was when they asked for something that takes a while. If they're working elsewhere when the
/// result is ready, it must not take the keyboard focus.
class Attention
{
public:
    /// The user has just made the request, in the active window.
    Attention();

    /// Call this when the user begins to speak. From then on, windows for earlier requests don't take the keyboard
    /// focus.
    static void noteDictation() { m_lastDictation = std::chrono::steady_clock::now(); }
    static std::chrono::steady_clock::time_point lastDictation() { return m_lastDictation; }
    /// Call this when the user has finished speaking. `target` is the window that their words are for.
    static void noteDictationEnd(std::optional<Application> target);
    /// Where the user has just finished speaking, if one of Quorin's windows has become active since then. They
    /// couldn't notice that before they went on.
    static std::optional<Application> interruptedWindow();
    /// Call this when the user has finished speaking, because a dictated request takes until then.
    void setRequestTime(std::chrono::steady_clock::time_point time) { m_requestTime = time; }
    /// Whether the user is still waiting where they asked: the same window is active, they haven't dictated anything
    /// else, and no key has been pressed since the request, or since the last click or answer in Quorin. False while
    /// they're pressing Quorin's next shortcut.
    bool isUserWaiting() const;
    /// Waits for a pause in the user's typing, and until they've released the keys for the next dictation and closed an
    /// open menu or dialog, which would receive Quorin's keys. Returns at once if there's none of this, and they
    /// haven't pressed a key since the request.
    Task<> waitForPause(std::stop_token stop) const;

    /// Call this at startup. Otherwise, Quorin can't tell its own keys and clicks from those for other programs.
    static void startTracking();
    /// Call this when the user has closed a question, and is back where they were before.
    static void noteAnswer();
    static bool wasLastKeyInQuorin();
    /// Whether a key was pressed in Quorin within this time.
    static bool wasKeyPressedInQuorin(std::chrono::seconds period);
    /// Whether the user is dictating, or has typed in another program within this time and hasn't clicked in Quorin
    /// since. With the default, a new window would catch their next keys. With a longer time, it would cover what
    /// they're writing.
    static bool isTypingElsewhere(std::chrono::seconds period = 1s);

    /// The window that the user is working in, even if Quorin is using another one right now.
    static std::optional<Application> userWindow();
    /// Call this before Quorin uses another window for a moment, and without a window when the user is back.
    static void setUserWindow(std::optional<Application> window) { m_userWindow = std::move(window); }

    quint32 window() const { return m_window; }
    std::chrono::steady_clock::time_point requestTime() const { return m_requestTime; }

private:
    static inline std::chrono::steady_clock::time_point m_lastDictation;
    static inline std::chrono::steady_clock::time_point m_lastDictationEnd;
    static inline std::optional<Application> m_lastTarget; ///< of a dictation
    static inline std::optional<Application> m_userWindow; ///< while Quorin is using another one
    quint32 m_window;
    std::chrono::steady_clock::time_point m_requestTime;
};
