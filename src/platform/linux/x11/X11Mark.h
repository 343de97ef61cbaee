#pragma once

#include "platform/linux/x11/X11Connection.h"

#include <chrono>
#include <QHash>
#include <QPoint>

/// The X11 primary selection, called a mark here, which users make with the mouse or with Shift and the arrow keys.
/// Programs still provide it long after they've stopped showing it, so this class tracks whether it's still visible. It
/// also knows which window has only a caret.
class X11Mark : public QObject
{
    Q_OBJECT

public:
    /// The connection must also report the user's keys and clicks, so that all events arrive in order.
    explicit X11Mark(X11Connection& server);

    /// Call this when the user has pressed a key, which may have moved the caret in the focused program. If the key
    /// typed text (`isText`), nothing is selected anymore.
    void noteTyping(bool isText);
    /// Like `noteTyping`, but for a known window.
    void noteChange(xcb_window_t window, bool isText);
    /// Call this when the user has pressed a mouse button. The left button may have moved the caret in the program
    /// under the pointer. A single click without a modifier doesn't select anything, except in menus.
    void notePress(bool isFirst, bool isModified);
    /// The user has released the button. If the pointer has moved, they may have selected something.
    void noteRelease();

    /// Whether the program with this window still shows its selection.
    bool isShownIn(xcb_window_t window) const;
    /// Whether this window has only a caret and no selection, because text was last typed or pasted there.
    bool isCaretAloneIn(xcb_window_t window) const;
    /// When the user last typed or clicked in this program. If `isMarked` is true, a new selection in another program
    /// also counts, because some programs then drop their own.
    std::chrono::steady_clock::time_point lastTouched(xcb_window_t window, bool isMarked) const;

private:
    void forgetIfIn(xcb_window_t window);
    void receive(const xcb_generic_event_t* event);

    X11Connection& m_server;
    quint8 m_changed = 0;              ///< the type of the event for a new mark
    xcb_window_t m_owner = XCB_NONE;   ///< the window that owns the mark, or none if it's no longer shown
    xcb_window_t m_holder = XCB_NONE;  ///< the window that owns the mark, whether it's shown or not
    xcb_window_t m_atPress = XCB_NONE; ///< the value of `m_owner` before a mouse button was last pressed
    xcb_window_t m_caret = XCB_NONE;   ///< the window where text was last typed, while it has only a caret
    // For each program:
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_touches;
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_losses; ///< when another program took over the mark
    std::chrono::steady_clock::time_point m_pressed;
    QPoint m_pressedAt;
};
