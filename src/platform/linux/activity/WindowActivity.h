#pragma once

#include "base/Task.h"
#include "platform/linux/activity/WordEnd.h"

#include <chrono>
#include <functional>

struct Application;

/// What the user has done in a window.
struct WindowActivity
{
    using TimePoint = std::chrono::steady_clock::time_point;

    TimePoint lastMove;  ///< the last click, or the last key that does more than write text
    TimePoint lastInput; ///< the same, or the last key that writes text
    WordEnd lastText;
    bool hasMoved = false; ///< since `lastText`

    void noteMove(TimePoint moment)
    {
        lastMove = lastInput = moment;
        hasMoved = true;
    }
    void noteWriting(TimePoint moment)
    {
        lastInput = moment;
        hasMoved = false;
    }
    /// Quorin has pasted this text.
    void notePaste(const QString& text)
    {
        lastText.paste(text);
        hasMoved = false;
    }
    /// See `KeyWatcher::isAfterWord`. `application` has this window.
    bool isAfterWord(const Application& application) const;
};

/// The user has pasted something, and the clipboard shows what. `activity` returns that of the window that received it.
Task<> readPaste(std::function<WindowActivity&()> activity);
