#pragma once

#include "base/Task.h"

/// Where the user began to wait for something that Quorin will bring them. They may have turned to other work by then,
/// and what comes late leaves them the keyboard.
class Attention
{
public:
    /// From now on, in the window in front.
    Attention();

    /// They have gone on asking until then, as with their voice.
    void beginAt(std::chrono::steady_clock::time_point moment) { m_since = moment; }
    /// Whether they still wait there: that window is in front, and no key has been pressed since then, or since they
    /// last clicked in Quorin or answered a question.
    bool isHeld() const;
    /// Ends in a pause of their typing; at once when they have pressed no key since.
    Task<> typingPaused(std::stop_token stop) const;

    /// Has to be called at the start, to tell what the user does in Quorin from what they do in other programs.
    static void follow();
    /// The user has closed a question, and is back where they were.
    static void noteAnswer();
    static bool wasLastKeyOwn();
    /// Whether a key has been pressed for Quorin so lately.
    static bool wasHere(std::chrono::seconds lately);
    /// Whether the user has typed in another program so lately, and hasn't clicked in Quorin since, that a window would
    /// get their next keys. With a longer time: that it would cover what they write.
    static bool isElsewhere(std::chrono::seconds lately = 1s);

    quint32 window() const { return m_window; }
    std::chrono::steady_clock::time_point since() const { return m_since; }

private:
    quint32 m_window;
    std::chrono::steady_clock::time_point m_since;
};
