#include "platform/linux/LinuxKeyWatcher.h"

#include <algorithm>
#include <xkbcommon/xkbcommon.h>

std::unique_ptr<KeyWatcher> KeyWatcher::forThisDesktop()
{
    return std::make_unique<LinuxKeyWatcher>(X11Keyboard::shared());
}

LinuxKeyWatcher::LinuxKeyWatcher(X11Keyboard& keyboard) : m_keyboard(keyboard)
{
    connect(&keyboard, &X11Keyboard::heldChanged, this, &LinuxKeyWatcher::update);
}

bool LinuxKeyWatcher::setHoldKey(const QString& name)
{
    const xcb_keysym_t symbol = xkb_keysym_from_name(name.toUtf8().constData(), XKB_KEYSYM_CASE_INSENSITIVE);
    if (m_keyboard.code(symbol) == 0)
        return false;
    m_holdKey = symbol;
    m_keyboard.swallow(symbol);
    return true;
}

void LinuxKeyWatcher::update()
{
    const auto isHeld = [this](std::initializer_list<xcb_keysym_t> symbols) {
        return std::ranges::any_of(
            symbols, [this](xcb_keysym_t symbol) { return symbol != m_holdKey && m_keyboard.isHeld(symbol); });
    };
    const HeldKeys keys{
        .hold = m_holdKey != XCB_NO_SYMBOL && m_keyboard.isHeld(m_holdKey),
        .shift = isHeld({XKB_KEY_Shift_L, XKB_KEY_Shift_R}),
        .control = isHeld({XKB_KEY_Control_L, XKB_KEY_Control_R}),
        .option = isHeld({XKB_KEY_Alt_L, XKB_KEY_Alt_R}),
    };
    if (keys == m_keys)
        return;
    m_keys = keys;
    // Later, because whoever listens may press keys, and the keyboard may be doing just that.
    QMetaObject::invokeMethod(this, [this, keys] { Q_EMIT changed(keys); }, Qt::QueuedConnection);
}
