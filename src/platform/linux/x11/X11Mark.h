#pragma once

#include "platform/linux/x11/X11Connection.h"

#include <chrono>
#include <QHash>
#include <QPoint>

/// The primary selection ("PRIMARY"), which users make with the mouse or with Shift. The code calls it a mark. Programs
/// still provide it long after they have stopped showing it, so this class follows what the user does to it. It also
/// knows where nothing can be selected.
class X11Mark : public QObject
{
    Q_OBJECT

public:
    /// The connection must also report the user's keys and clicks, because only then are all events in the right order.
    explicit X11Mark(X11Connection& server);

    /// The user has typed, which may have moved the caret in the program that has the keyboard. After typed text,
    /// nothing is selected.
    void noteTyping(bool isText);
    /// Like `noteTyping`, but for a known window.
    void noteChange(xcb_window_t window, bool isText);
    /// The user has pressed a mouse button. The first button may have moved the caret in the program under the pointer.
    /// Outside of menus, a single press of it without a modifier doesn't select anything.
    void notePress(bool isFirst, bool isModified);
    /// The user has released the button. If the pointer has moved, they may have selected something.
    void noteRelease();

    /// Whether the program with this window still shows its selection.
    bool isShownIn(xcb_window_t window) const;
    /// Whether nothing is selected in this window, because text was written there last.
    bool isCaretAloneIn(xcb_window_t window) const;
    /// When the user last typed or pressed a button in this program. If something `isMarked`, a new selection in
    /// another program counts, too, because some programs then drop theirs.
    std::chrono::steady_clock::time_point lastTouched(xcb_window_t window, bool isMarked) const;

private:
    void forgetIfIn(xcb_window_t window);
    void receive(const xcb_generic_event_t* event);

    X11Connection& m_server;
    quint8 m_changed = 0;              ///< the type of the event for a new mark
    xcb_window_t m_owner = XCB_NONE;   ///< the window that owns the mark, or none if it's no longer shown
    xcb_window_t m_holder = XCB_NONE;  ///< the window that owns the mark, whether it's shown or not
    xcb_window_t m_atPress = XCB_NONE; ///< the value of `m_owner` before a mouse button was last pressed
    xcb_window_t m_caret = XCB_NONE;   ///< the window that had the keyboard and has only a caret, without a selection
    // For each program:
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_touches;
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_losses; ///< when another program took over the mark
    std::chrono::steady_clock::time_point m_pressed;
    QPoint m_pressedAt;
};
