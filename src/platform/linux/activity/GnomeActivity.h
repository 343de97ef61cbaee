/*
 * Answers questions about the user's recent input from what GNOME's extension has reported,
 * without asking the desktop at that moment. Times come from the reports, and a window without any
 * gives default values, so callers get the earliest time rather than an error. Reports of Quorin's
 * own keys are left out as long as `noteOwnKeys` is called before and after pressing them.
 */
#pragma once

#include "platform/linux/activity/ShellClicks.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/activity/WindowActivity.h"
#include "platform/linux/wayland/ShellWindows.h"

class X11Keyboard;

/// Uses GNOME's extension, which reports every key and every click.
class GnomeActivity : public QObject, public UserActivity
{
public:
    GnomeActivity(ShellWindows& windows, X11Keyboard& keyboard);

    TimePoint lastTyped() override { return m_lastTyped; }
    // Later than `lastTyped` if the last key was a shortcut that changes neither text nor caret.
    TimePoint lastKey() override { return m_lastKey; }
    TimePoint lastPossibleSelection(quint32 window) override;
    TimePoint lastLikelySelection(quint32 window) override;
    bool isDeselected(quint32 window) override;
    TimePoint lastMoveIn(const Application& window) override { return m_windows.value(window.window).lastMove; }
    TimePoint lastMoveAround(const Application& application) override;
    TimePoint lastInputIn(const Application& window) override
    {
        return m_windows.value(window.window).lastInput(window);
    }
    TextEnd textBefore(const Application& window) override { return m_windows.value(window.window).textBefore(window); }
    std::optional<uint> modifiers() const override { return m_modifiers; }
    void noteChord(bool) override {} // the extension already leaves out GNOME's shortcuts
    void noteOwnKeys(bool arePending) override;

private:
    void noteKey(quint32 window, ShellWindows::Purpose purpose, TimePoint moment);

    uint m_modifiers = 0;
    TimePoint m_lastTyped;
    TimePoint m_lastKey;
    int m_pendingOwnKeys = 0; ///< keys that Quorin has pressed, but that the extension hasn't reported yet
    // Reports up to this moment may still be about Quorin's own keys. It's the latest possible
    // time while keys are being pressed.
    TimePoint m_ignoredUntil;
    ShellClicks m_clicks;
    struct PossibleSelection
    {
        TimePoint made;
        // The entry is kept after typing, so that `isDeselected` can tell this from a window where
        // nothing was ever selected.
        bool isGone = false;
        // Set for keys that select, but not for clicks or undoing.
        bool isLikely = false;
    };
    // By window:
    QHash<quint32, WindowActivity> m_windows;
    QHash<quint32, PossibleSelection> m_selections;
};
