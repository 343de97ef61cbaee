/*
 * Keeps, for each window, when its primary selection was made and when the input that made it had
 * settled. Comparing these times with later typing, clicks, and deletions tells whether a
 * selection may be gone or is probably still shown. A new selection starts a timer that marks it
 * as settled, so the key or button releases that belong to it don't count against it.
 */
#include "platform/linux/activity/WaylandPrimarySelections.h"

#include "platform/KeyWatcher.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Workspace.h"

using namespace std::chrono_literals;

WaylandPrimarySelections::WaylandPrimarySelections(X11Keyboard& keyboard)
{
    m_releaseTimer.setInterval(300ms);
    m_releaseTimer.callOnTimeout(this, [this] {
        // The entry may have been forgotten while the timer ran, and then there's nothing to
        // settle.
        if (const auto newest = m_primarySelections.find(m_newestWindow); newest != m_primarySelections.end())
            newest->settled = std::chrono::steady_clock::now();
        KeyWatcher::shared().lastTyped(); // some desktops only report the first key since the last call
    });
    // A quick user presses these keys before the program has reported the new selection. Plasma reports them to X11
    // programs. On GNOME, `UserActivity::isDeselected` knows.
    connect(&keyboard, &X11Keyboard::keyPressed, this, [this, &keyboard](quint8 key) {
        // The letter X only counts with Ctrl, but Delete and Backspace count with any modifiers.
        const bool isCut =
            keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}) && key == keyboard.activeCode(XKB_KEY_x);
        if (isCut || keyboard.codes(XKB_KEY_Delete).contains(key) || keyboard.codes(XKB_KEY_BackSpace).contains(key))
            m_lastDeletion = std::chrono::steady_clock::now();
    });
    // Any window that's older than Quorin may show a selection, so ask its program once.
    const auto noteAll = [this] {
        // This leaves `m_newestWindow` alone, so `showsOldSelection` can be true for these
        // windows.
        for (const Application& shown : Workspace::shared().shownApplications())
            m_primarySelections.insert(shown.window, {.made = std::chrono::steady_clock::now()});
    };
    connect(&ShellWindows::shared(), &ShellWindows::availabilityChanged, this, noteAll, Qt::SingleShotConnection);
}

void WaylandPrimarySelections::noteSelection(quint32 window)
{
    m_newestWindow = window;
    // Replacing the entry also resets `settled`, so the selection ends when it was made until the
    // timer fires.
    m_primarySelections[window] = {.made = std::chrono::steady_clock::now()};
    m_releaseTimer.start();
}

void WaylandPrimarySelections::forget(quint32 window)
{
    m_primarySelections.remove(window);
    if (m_newestWindow == window)
        m_newestWindow = 0;
}

bool WaylandPrimarySelections::mayBeGone(TimePoint touched) const
{
    const Selection newest = m_primarySelections.value(m_newestWindow);
    // A deletion counts even if it came up to 300 ms before the report. For a selection made at
    // 1,000 ms, one at 800 ms counts (1,100 > 1,000), but one at 600 ms doesn't.
    return touched > newest.end() || m_lastDeletion + m_releaseTimer.intervalAsDuration() > newest.made;
}

bool WaylandPrimarySelections::showsOldSelection(const Application& application) const
{
    const auto found = m_primarySelections.find(application.window);
    if (found == m_primarySelections.end() || application.window == m_newestWindow)
        return false;
    // Input up to the end of the selection has made it, so only later input speaks against it.
    return lastTouchedIn(application) <= found->end();
}

WaylandPrimarySelections::TimePoint WaylandPrimarySelections::lastTouchedIn(const Application& application)
{
    return std::max(KeyWatcher::shared().lastInputIn(application), KeyWatcher::shared().lastMoveIn(application));
}

bool WaylandPrimarySelections::isTypingReported(const Application& application)
{
    return session() != Session::plasma || application.window < ShellWindows::firstNonX11Number;
}
