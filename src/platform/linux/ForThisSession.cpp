// Chooses which implementation of a service this session uses.

#include "platform/linux/Session.h"
#include "platform/linux/wayland/PlasmaHistoryChord.h"
#include "platform/linux/wayland/PlasmaKeyWatcher.h"
#include "platform/linux/wayland/PortalCamera.h"
#include "platform/linux/wayland/PortalHistoryChord.h"
#include "platform/linux/wayland/PortalKeyWatcher.h"
#include "platform/linux/wayland/WaylandKeyPermission.h"
#include "platform/linux/wayland/WaylandPasteboard.h"
#include "platform/linux/wayland/WaylandPointerWatcher.h"
#include "platform/linux/wayland/WaylandWorkspace.h"
#include "platform/linux/x11/LinuxHistoryChord.h"
#include "platform/linux/x11/LinuxKeyPermission.h"
#include "platform/linux/x11/LinuxKeyWatcher.h"
#include "platform/linux/x11/LinuxPasteboard.h"
#include "platform/linux/x11/LinuxPointerWatcher.h"
#include "platform/linux/x11/LinuxWindowCamera.h"
#include "platform/linux/x11/LinuxWorkspace.h"

// Each of these functions creates a new object that belongs to the caller. The `shared()`
// arguments are evaluated only in the chosen branch, so an X11 session never asks for
// `DesktopShortcuts` or `ShellWindows` here.
std::unique_ptr<KeyWatcher> KeyWatcher::forThisDesktop()
{
    if (session() == Session::plasma)
        return std::make_unique<PlasmaKeyWatcher>(X11Keyboard::shared());
    // Plasma must be handled before this check, because it also differs from `x11` and would get
    // the portal's watcher.
    if (session() != Session::x11)
        return std::make_unique<PortalKeyWatcher>(DesktopShortcuts::shared());
    return std::make_unique<LinuxKeyWatcher>(X11Keyboard::shared());
}

std::unique_ptr<HistoryChord> HistoryChord::forThisDesktop()
{
    if (session() == Session::plasma)
        return std::make_unique<PlasmaHistoryChord>();
    // As with the key watcher, this covers every session that is neither Plasma nor X11. Both
    // portal classes are given `DesktopShortcuts::shared()`.
    if (session() != Session::x11)
        return std::make_unique<PortalHistoryChord>(DesktopShortcuts::shared());
    return std::make_unique<LinuxHistoryChord>(X11Keyboard::shared(), X11Connection::shared());
}

std::unique_ptr<KeyPermission> KeyPermission::forThisDesktop()
{
    if (session() == Session::x11)
        return std::make_unique<LinuxKeyPermission>(X11Keyboard::shared());
    // One class serves Plasma and the other sessions, so it's given the session to tell them
    // apart.
    return std::make_unique<WaylandKeyPermission>(session());
}

std::unique_ptr<PointerWatcher> PointerWatcher::forThisDesktop()
{
    // Plasma has no case of its own from here on. `X11Connection::shared()` is called in both
    // branches, so it has to return outside an X11 session, too.
    if (session() != Session::x11)
        return std::make_unique<WaylandPointerWatcher>(X11Connection::shared(), ShellWindows::shared());
    return std::make_unique<LinuxPointerWatcher>(X11Connection::shared());
}

std::unique_ptr<Pasteboard> Pasteboard::forThisDesktop()
{
    // Both pasteboards take the X11 keyboard, so `X11Keyboard::shared()` is needed in every
    // session as well.
    if (session() != Session::x11)
        return std::make_unique<WaylandPasteboard>(X11Keyboard::shared());
    return std::make_unique<LinuxPasteboard>(X11Keyboard::shared());
}

std::unique_ptr<Workspace> Workspace::forThisDesktop()
{
    // Takes the same two objects as the pointer watcher for these sessions.
    if (session() != Session::x11)
        return std::make_unique<WaylandWorkspace>(X11Connection::shared(), ShellWindows::shared());
    return std::make_unique<LinuxWorkspace>(X11Connection::shared());
}

std::unique_ptr<WindowCamera> WindowCamera::forThisDesktop()
{
    // The portal's camera also takes the X11 connection, but not `ShellWindows`.
    if (session() != Session::x11)
        return std::make_unique<PortalCamera>(X11Connection::shared());
    return std::make_unique<LinuxWindowCamera>(X11Connection::shared());
}
