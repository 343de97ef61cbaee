#pragma once

#include "platform/linux/x11/X11Connection.h"

/// What is marked with the mouse or with Shift ("PRIMARY"). Programs hand it out long after they have ceased to show
/// it, so this follows what the user does to it.
class X11Mark : public QObject
{
    Q_OBJECT

public:
    /// The connection also tells of the user's presses: only then do both come in order.
    explicit X11Mark(X11Connection& server);

    /// The user has typed, which may have moved the caret of the program that has the keyboard.
    void noteTyping();
    /// The user has clicked, which may have moved the caret of the program under the pointer.
    void noteClick();

    /// Something else stands there now, if the program with this window has the mark.
    void forgetIfIn(xcb_window_t window);

    /// Whether any program still shows its mark, and whether the one with this window does.
    bool isShown() const { return m_owner != XCB_NONE; }
    bool isShownIn(xcb_window_t window) const;

private:
    void receive(const xcb_generic_event_t* event);

    X11Connection& m_server;
    quint8 m_changed = 0;            ///< the type of the event that tells of a new mark
    xcb_window_t m_owner = XCB_NONE; ///< of the mark, until it is no longer shown
};
