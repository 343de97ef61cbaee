#pragma once

#include "base/Task.h"
#include "platform/TextEnd.h"

#include <chrono>
#include <functional>

struct Application;

/// What the user has done in a window. For what counts as what, see `KeyWatcher`.
struct WindowActivity
{
    using TimePoint = std::chrono::steady_clock::time_point;

    TimePoint lastMove;
    TextEnd lastText;

    /// `isReturn` if another window was active before.
    void noteClick(TimePoint moment, bool isReturn)
    {
        lastMove = moment;
        m_lastClick = isReturn ? m_lastClick : moment;
        m_hasMoved = true;
    }
    /// A key that does more than write text.
    void noteMove(TimePoint moment)
    {
        lastMove = m_lastKey = moment;
        m_hasMoved = true;
    }
    /// End, which leads to the end of a text, even if the user has corrected something before it.
    void noteEnd(TimePoint moment)
    {
        lastMove = moment;
        lastText = TextEnd(m_lastKey > TimePoint() || lastText.needsSpace());
        m_hasMoved = false;
    }
    void noteWriting(TimePoint moment)
    {
        m_lastKey = moment;
        m_hasMoved = false;
    }
    /// A shortcut that copies, saves, or formats.
    void noteShortcut(TimePoint moment) { m_lastShortcut = moment; }
    /// Quorin has pasted this text.
    void notePaste(const QString& text)
    {
        lastText.paste(text);
        m_hasMoved = false;
    }

    /// When a key has last written text or moved the cursor.
    TimePoint lastKey() const { return m_lastKey; }
    // See `KeyWatcher`. `application` has this window.
    TimePoint lastInput(const Application& application) const;
    TextEnd textBefore(const Application& application) const;

private:
    TimePoint m_lastKey;
    TimePoint m_lastClick;
    TimePoint m_lastShortcut;
    bool m_hasMoved = false; ///< since `lastText`
};

/// The user has pasted something, and the clipboard shows what. `activity` returns that of the window that received it.
Task<> readPaste(std::function<WindowActivity&()> activity);
