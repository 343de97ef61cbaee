#include "platform/linux/wayland/PlasmaKeyWatcher.h"

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"

#include <algorithm>

PlasmaKeyWatcher::PlasmaKeyWatcher(X11Keyboard& keyboard) : LinuxKeyWatcher(keyboard)
{
    UserActivity::shared(); // it knows only what comes from now on
    connect(this, &KeyWatcher::changed, this, [this](HeldKeys keys) {
        const bool isHeld = keys.hold && keys != HeldKeys{.hold = true};
        if (isHeld && !m_isChordHeld)
            UserActivity::shared().noteChord(true);
        else if (m_isChordHeld && keys == HeldKeys{})
            UserActivity::shared().noteChord(false);
        m_isChordHeld = isHeld || (m_isChordHeld && keys != HeldKeys{});
    });
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastTyped()
{
    return std::max(LinuxKeyWatcher::lastTyped(), UserActivity::shared().lastTyped());
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastKey()
{
    return std::max(LinuxKeyWatcher::lastKey(), lastTyped());
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastTurned(const Application& application)
{
    // For which of the others a shortcut was, the X server doesn't tell.
    const bool isOfX11 = application.window < ShellWindows::noNumber;
    return std::max(isOfX11 ? LinuxKeyWatcher::lastTurned(application) : lastTyped(), lastPlacedCaret(application));
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastPlacedCaret(const Application& application)
{
    return UserActivity::shared().lastClicked(application.window);
}
