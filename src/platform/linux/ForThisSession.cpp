// Which side of a service this session gets.

#include "platform/linux/Session.h"
#include "platform/linux/wayland/WaylandWorkspace.h"
#include "platform/linux/x11/LinuxHistoryChord.h"
#include "platform/linux/x11/LinuxKeyWatcher.h"
#include "platform/linux/x11/LinuxPasteboard.h"
#include "platform/linux/x11/LinuxPointerWatcher.h"
#include "platform/linux/x11/LinuxWindowCamera.h"
#include "platform/linux/x11/LinuxWorkspace.h"

std::unique_ptr<KeyWatcher> KeyWatcher::forThisDesktop()
{
    return std::make_unique<LinuxKeyWatcher>(X11Keyboard::shared());
}

std::unique_ptr<HistoryChord> HistoryChord::forThisDesktop()
{
    return std::make_unique<LinuxHistoryChord>(X11Keyboard::shared(), X11Connection::shared());
}

std::unique_ptr<PointerWatcher> PointerWatcher::forThisDesktop()
{
    return std::make_unique<LinuxPointerWatcher>(X11Connection::shared());
}

std::unique_ptr<Pasteboard> Pasteboard::forThisDesktop()
{
    return std::make_unique<LinuxPasteboard>(X11Keyboard::shared());
}

std::unique_ptr<Workspace> Workspace::forThisDesktop()
{
    if (session() != Session::x11)
        return std::make_unique<WaylandWorkspace>(X11Connection::shared(), ShellWindows::shared());
    return std::make_unique<LinuxWorkspace>(X11Connection::shared());
}

std::unique_ptr<WindowCamera> WindowCamera::forThisDesktop()
{
    return std::make_unique<LinuxWindowCamera>(X11Connection::shared());
}
