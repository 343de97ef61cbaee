#include "platform/linux/wayland/PlasmaKeyWatcher.h"

#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/ShellWindows.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// Whether the application's window is an X11 window. The X server reports everything about X11 windows.
bool isX11Window(const Application& application)
{
    return application.window < ShellWindows::firstNonX11Number;
}
} // namespace

PlasmaKeyWatcher::PlasmaKeyWatcher(X11Keyboard& keyboard) : LinuxKeyWatcher(keyboard)
{
    UserActivity::shared(); // must exist now, because it only notices what happens from then on
    // For example, Alt+F4 may have closed an X11 window. The X server learns about the new focus at the same time.
    connect(&ShellWindows::shared(), &ShellWindows::changed, this, [this, &keyboard] {
        callAfter(200ms, this, [this, &keyboard] {
            if (!isHoldKeyDown()) // a new window shouldn't end a dictation
                keyboard.forgetReleased();
        });
    });
    // Menus and the lock screen keep KWin from telling the X server that a key was released. But if the user has been
    // holding the hold key since then, they're dictating.
    connect(&ShellWindows::shared(), &ShellWindows::closed, this, [this, &keyboard](auto opened) {
        if (opened < holdStart())
            keyboard.forgetPressedBefore(opened);
    });
    // The X server reports the clicks in X11 windows, and the shortcuts in all others.
    connect(&ShellWindows::shared(), &ShellWindows::clicked, this, [this](quint32 window) {
        const ShellWindows& windows = ShellWindows::shared();
        const bool wasActive = windows.front().value_or(ShellWindows::Window()).id == window;
        m_activity.noteClick(window, !wasActive || windows.hasJustSwitched());
        if (isHoldKeyDown())
            Q_EMIT otherPressed();
    });
}

bool PlasmaKeyWatcher::hasKey(const QString& name)
{
    // Quorin can't keep keys from Wayland programs, where the Menu key opens a menu.
    return name.compare("Menu"_L1, Qt::CaseInsensitive) != 0 && LinuxKeyWatcher::hasKey(name);
}

KeyWatcher::TimePoint PlasmaKeyWatcher::lastTyped()
{
    return std::max(LinuxKeyWatcher::lastTyped(), UserActivity::shared().lastTyped());
}

KeyWatcher::TimePoint PlasmaKeyWatcher::lastMoveIn(const Application& window)
{
    // KWin's effects need a graphics card. Without them, it only reports where the pointer has moved.
    const ShellWindows& windows = ShellWindows::shared();
    return std::max(LinuxKeyWatcher::lastMoveIn(window), isX11Window(window) || windows.reportsClicks()
                                                             ? TimePoint()
                                                             : windows.lastPointerUse(window.window));
}

KeyWatcher::TimePoint PlasmaKeyWatcher::lastMoveAround(const Application& application)
{
    return std::max(isX11Window(application) ? LinuxKeyWatcher::lastMoveAround(application) : lastMoveIn(application),
                    UserActivity::shared().lastMoveAround(application));
}

bool PlasmaKeyWatcher::isKeyboardTaken(quint32 window)
{
    const ShellWindows& windows = ShellWindows::shared();
    const ShellWindows::Window front = windows.front().value_or(ShellWindows::Window());
    const bool isBlocked = window != 0 && front.blockedWindow == window;
    // Alt + Tab opens the window switcher until Alt is released.
    const bool maySwitch = UserActivity::shared().modifiers().value_or(0) & (XCB_MOD_MASK_1 | XCB_MOD_MASK_4);
    const bool isElsewhere = front.isLauncher || isBlocked || UserActivity::shared().mayBeTyping();
    return maySwitch || windows.isShellAsking() || (front.id != window && isElsewhere);
}
