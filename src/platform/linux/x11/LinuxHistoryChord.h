#pragma once

#include "platform/HistoryChord.h"
#include "platform/linux/x11/X11Keyboard.h"

/// Grabs the key to keep it from the active application. The press itself is detected with raw key events, because the
/// grab's own events repeat while the key is held.
class LinuxHistoryChord : public HistoryChord
{
public:
    LinuxHistoryChord(X11Keyboard& keyboard, X11Connection& server);

    bool claim() override;

private:
    void update();
    void grabFromFocusedWindow();
    bool grab(quint8 key, xcb_window_t window);
    void ungrab(quint8 key, xcb_window_t window);

    X11Keyboard& m_keyboard;
    X11Connection& m_server;
    quint8 m_grabbedKey = 0;
    xcb_window_t m_focusedWindow = XCB_NONE; ///< while the modifiers are held, the key is also grabbed from this window
    bool m_isKeyHeld = false;
};
