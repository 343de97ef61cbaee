#include "platform/linux/wayland/PlasmaKeyWatcher.h"

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"

#include <algorithm>

namespace {
/// The X server reports everything about X11 windows.
bool isOfX11(const Application& application)
{
    return application.window < ShellWindows::noNumber;
}
} // namespace

PlasmaKeyWatcher::PlasmaKeyWatcher(X11Keyboard& keyboard) : LinuxKeyWatcher(keyboard)
{
    UserActivity::shared(); // must exist now, because it only notices what happens from then on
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
    // For which of the others a shortcut was, the X server doesn't tell. It has none in front then.
    return isOfX11(application) ? LinuxKeyWatcher::lastTurned(application)
                                : std::max(LinuxKeyWatcher::lastTurned({}), lastPlacedCaret(application));
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastPlacedCaret(const Application& application)
{
    return isOfX11(application) ? LinuxKeyWatcher::lastPlacedCaret(application)
                                : UserActivity::shared().lastClicked(application.window);
}

std::chrono::steady_clock::time_point PlasmaKeyWatcher::lastWorkedIn(const Application& application)
{
    // For Wayland windows, it isn't known which one received a key.
    return isOfX11(application) ? LinuxKeyWatcher::lastWorkedIn(application)
                                : std::max(lastKey(), lastPlacedCaret(application));
}

bool PlasmaKeyWatcher::isBehindWord(const Application& application)
{
    return isOfX11(application) && LinuxKeyWatcher::isBehindWord(application);
}
