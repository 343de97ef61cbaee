#pragma once

#include "platform/HistoryChord.h"
#include "platform/linux/x11/X11Keyboard.h"

/// A grab keeps the key from the application in front. The press itself is taken from the raw keys, because the grab's
/// own events repeat while the key is held.
class LinuxHistoryChord : public HistoryChord
{
    Q_OBJECT

public:
    LinuxHistoryChord(X11Keyboard& keyboard, X11Connection& server);

    bool claim() override;

private:
    void update();
    void claimFromFocus();
    bool grab(quint8 key, xcb_window_t window);
    void ungrab(quint8 key, xcb_window_t window);

    X11Keyboard& m_keyboard;
    X11Connection& m_server;
    quint8 m_grabbed = 0;
    xcb_window_t m_focus = XCB_NONE; ///< the key is taken from it, too, while the modifiers are held
    bool m_isKeyHeld = false;
};
