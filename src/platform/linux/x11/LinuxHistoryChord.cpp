#include "platform/linux/x11/LinuxHistoryChord.h"

#include <algorithm>
#include <xkbcommon/xkbcommon-keysyms.h>

namespace {
constexpr quint16 superAndShift = XCB_MOD_MASK_4 | XCB_MOD_MASK_SHIFT;
constexpr quint16 capsLock = XCB_MOD_MASK_LOCK;
constexpr quint16 numLock = XCB_MOD_MASK_2;

/// A grab only applies to one exact state of the modifiers, which include Caps Lock and Num Lock.
constexpr quint16 modifierStates[] = {superAndShift, superAndShift | capsLock, superAndShift | numLock,
                                      superAndShift | capsLock | numLock};
} // namespace

LinuxHistoryChord::LinuxHistoryChord(X11Keyboard& keyboard, X11Connection& server)
    : m_keyboard(keyboard), m_server(server)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxHistoryChord::update);
}

bool LinuxHistoryChord::claim()
{
    const quint8 key = m_keyboard.activeCode(XKB_KEY_v);
    if (key != m_grabbedKey) {
        if (m_grabbedKey)
            ungrab(m_grabbedKey, m_server.root());
        m_grabbedKey = key && grab(key, m_server.root()) ? key : 0;
    }
    return m_grabbedKey != 0;
}

void LinuxHistoryChord::update()
{
    const bool areModifiersHeld =
        m_keyboard.isHeld({XKB_KEY_Super_L, XKB_KEY_Super_R}) &&
        m_keyboard.isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R}) &&
        !m_keyboard.isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R, XKB_KEY_Alt_L, XKB_KEY_Alt_R});
    // Grab the key again when the modifiers are pressed, because the V may be elsewhere in the current keyboard layout.
    const bool isClaimed = areModifiersHeld && claim();
    if (isClaimed && !m_focusedWindow)
        grabFromFocusedWindow();
    else if (!areModifiersHeld && m_focusedWindow)
        xcb_ungrab_key(m_server.get(), XCB_GRAB_ANY, std::exchange(m_focusedWindow, XCB_NONE), XCB_MOD_MASK_ANY);
    const bool wasKeyHeld = std::exchange(m_isKeyHeld, m_keyboard.isDown(m_grabbedKey));
    if (isClaimed && m_isKeyHeld && !wasKeyHeld)
        // Queued, because receivers may press keys, and `X11Keyboard` may be in the middle of pressing others.
        QMetaObject::invokeMethod(this, &HistoryChord::pressed, Qt::QueuedConnection);
}

void LinuxHistoryChord::grabFromFocusedWindow()
{
    // Cinnamon grabs Super itself, and then passes the next key directly to the window that has the focus. That
    // bypasses all grabs on the root window.
    const auto inputFocus = m_server.ask(xcb_get_input_focus_reply, xcb_get_input_focus(m_server.get()));
    if (inputFocus && inputFocus->focus > XCB_INPUT_FOCUS_POINTER_ROOT && grab(m_grabbedKey, inputFocus->focus))
        m_focusedWindow = inputFocus->focus;
}

bool LinuxHistoryChord::grab(quint8 key, xcb_window_t window)
{
    xcb_connection_t* const server = m_server.get();
    const bool isGranted = std::ranges::all_of(modifierStates, [&](quint16 state) {
        const xcb_void_cookie_t request =
            xcb_grab_key_checked(server, false, window, state, key, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
        return !std::unique_ptr<xcb_generic_error_t, decltype(&free)>(xcb_request_check(server, request), free);
    });
    if (!isGranted)
        ungrab(key, window);
    // Events that arrived with the replies don't wake up the connection's notifier.
    QMetaObject::invokeMethod(&m_server, &X11Connection::readEvents, Qt::QueuedConnection);
    return isGranted;
}

void LinuxHistoryChord::ungrab(quint8 key, xcb_window_t window)
{
    for (const quint16 state : modifierStates)
        xcb_ungrab_key(m_server.get(), key, window, state);
    xcb_flush(m_server.get());
}
