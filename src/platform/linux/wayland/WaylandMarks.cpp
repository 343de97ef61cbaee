/*
 * Remembers when windows got a selection, and estimates whether it's still there. `note` makes a
 * window the newest and restarts a timer, which stamps its mark as settled once 300 ms pass
 * without another call. `mayBeGone` compares the newest mark with later input, while `showsOlder`
 * does so for the other windows.
 */
#include "platform/linux/wayland/WaylandMarks.h"

#include "platform/KeyWatcher.h"
#include "platform/linux/Session.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Workspace.h"

#include <algorithm>

using namespace std::chrono_literals;

WaylandMarks::WaylandMarks(X11Keyboard& keyboard)
{
    m_letGo.setSingleShot(true);
    m_letGo.setInterval(300ms);
    m_letGo.callOnTimeout(this, [this] {
        // The window may have been forgotten while the timer ran.
        if (const auto newest = m_marks.find(m_newest); newest != m_marks.end())
            newest->settled = std::chrono::steady_clock::now();
        KeyWatcher::shared().lastTyped(); // some desktops only report the first key since the last call
    });
    // Plasma reports these keys. A quick user presses them before the program has reported the new selection.
    connect(&keyboard, &X11Keyboard::keyPressed, this, [this, &keyboard](quint8 key) {
        const bool isCut =
            keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}) && key == keyboard.activeCode(XKB_KEY_x);
        if (isCut || keyboard.codes(XKB_KEY_Delete).contains(key) || keyboard.codes(XKB_KEY_BackSpace).contains(key))
            m_deleted = std::chrono::steady_clock::now();
    });
    // Any window that's older than Quorin may show a selection, so ask its program once.
    const auto noteAll = [this] {
        // This leaves `m_newest` alone, so these marks by themselves only matter to `showsOlder`.
        for (const Application& shown : Workspace::shared().shownApplications())
            m_marks.insert(shown.window, {.made = std::chrono::steady_clock::now()});
    };
    connect(&ShellWindows::shared(), &ShellWindows::availabilityChanged, this, noteAll, Qt::SingleShotConnection);
}

void WaylandMarks::note(quint32 window)
{
    m_newest = window;
    // Replacing the whole mark also drops the settled time of the window's previous selection.
    m_marks[window] = {.made = std::chrono::steady_clock::now()};
    m_letGo.start();
}

void WaylandMarks::forget(quint32 window)
{
    m_marks.remove(window);
    if (m_newest == window)
        m_newest = 0;
}

bool WaylandMarks::mayBeGone(TimePoint touched) const
{
    const Mark newest = m_marks.value(m_newest);
    // The interval is added because the key can come before the report. After a deletion at 1000
    // ms, a mark made at 1200 ms is doubtful, as 1300 > 1200, but one made at 1400 ms isn't.
    return touched > newest.end() || m_deleted + m_letGo.intervalAsDuration() > newest.made;
}

bool WaylandMarks::showsOlder(const Application& application) const
{
    const auto mark = m_marks.find(application.window);
    if (mark == m_marks.end() || application.window == m_newest)
        return false;
    UserActivity& activity = UserActivity::shared();
    // Where typing isn't reported for the window, only clicks can show that the selection has
    // ended.
    const TimePoint touched = isTypingReported(application) ? std::max(KeyWatcher::shared().lastWorkedIn(application),
                                                                       activity.movesIn(application.window).back)
                                                            : activity.lastClicked(application.window);
    return touched <= mark->end();
}

bool WaylandMarks::isTypingReported(const Application& application)
{
    return session() != Session::plasma || application.window < ShellWindows::noNumber;
}
