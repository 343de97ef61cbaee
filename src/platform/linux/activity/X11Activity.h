#pragma once

#include "platform/linux/activity/WindowActivity.h"
#include "platform/linux/x11/X11Connection.h"

class X11Keyboard;

/// What the user does in each X11 window. In Plasma's Wayland session, the X server also reports the shortcuts that
/// they press in other windows.
class X11Activity : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    explicit X11Activity(X11Keyboard& keyboard);

    WindowActivity in(quint32 window) const { return m_windows.value(window); }
    /// See `KeyWatcher`.
    TimePoint lastMoveAround(quint32 window) const;

    /// The user has clicked in this window. `isReturn` if another one was active before.
    void noteClick(quint32 window, bool isReturn)
    {
        movedIn(window).noteClick(std::chrono::steady_clock::now(), isReturn);
    }

Q_SIGNALS:
    /// The user has pressed a shortcut that pastes.
    void pastePressed();

private:
    void receive(const xcb_generic_event_t* event);
    void noteKey(quint8 key);
    void findClick();
    /// What is known about this window, to add something.
    WindowActivity& changedIn(quint32 window);
    /// The same, if the user may have moved the cursor there.
    WindowActivity& movedIn(quint32 window);
    /// The window that receives the keys. On Plasma, it can be a Wayland window.
    quint32 activeWindow();
    /// The window that a program shows in this frame, if it's an ordinary one.
    quint32 ordinaryWindowIn(xcb_window_t frame);

    X11Keyboard& m_keyboard;
    X11Connection m_server; ///< not a shared connection, because it watches other programs' windows
    quint32 m_activeWindow = 0;
    TimePoint m_activation; ///< when it became the active window
    QHash<quint32, WindowActivity> m_windows;
    QHash<quint32, TimePoint> m_lastMoves; ///< by program
    TimePoint m_lastClickOutside;          ///< on a notification, or anything else that isn't an ordinary window
};
