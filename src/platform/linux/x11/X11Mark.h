#pragma once

#include "platform/linux/x11/X11Connection.h"

#include <chrono>
#include <QHash>
#include <QPoint>

/// What is marked with the mouse or with Shift ("PRIMARY"). Programs hand it out long after they have ceased to show
/// it, so this follows what the user does to it. It also knows where nothing can be marked.
class X11Mark : public QObject
{
    Q_OBJECT

public:
    /// The connection also tells of the user's presses: only then do both come in order.
    explicit X11Mark(X11Connection& server);

    /// The user has typed, which may have moved the caret of the program that has the keyboard. Behind a text it stands
    /// alone.
    void noteTyping(bool isText);
    /// The same of a window that is known.
    void noteChange(xcb_window_t window, bool isText);
    /// The user has pressed a mouse button. The first may have moved the caret of the program under the pointer. One
    /// press of it, without a modifier and outside of menus, marks nothing new.
    void notePress(bool isFirst, bool isModified);
    /// They have let it go: elsewhere, if they have drawn over something.
    void noteRelease();

    /// Whether the program with this window still shows its mark.
    bool isShownIn(xcb_window_t window) const;
    /// Whether nothing can be marked in this window: a text was written there last.
    bool isCaretAloneIn(xcb_window_t window) const;
    /// When the user last typed in this program or pressed a button there. If something `isMarked`, also when another
    /// program has marked something, for which some give up theirs.
    std::chrono::steady_clock::time_point lastTouched(xcb_window_t window, bool isMarked) const;

private:
    void forgetIfIn(xcb_window_t window);
    void receive(const xcb_generic_event_t* event);

    X11Connection& m_server;
    quint8 m_changed = 0;              ///< the type of the event that tells of a new mark
    xcb_window_t m_owner = XCB_NONE;   ///< of the mark, until it is no longer shown
    xcb_window_t m_holder = XCB_NONE;  ///< of the mark, shown or not
    xcb_window_t m_atPress = XCB_NONE; ///< the owner before the last press of a mouse button
    xcb_window_t m_caret = XCB_NONE;   ///< the window that had the keyboard, where the caret stands alone
    // The last one for each program:
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_touches;
    QHash<xcb_window_t, std::chrono::steady_clock::time_point> m_losses; ///< of the mark to another program
    std::chrono::steady_clock::time_point m_pressed;
    QPoint m_pressedAt;
};
