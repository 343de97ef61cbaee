#pragma once

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/LinuxPointerWatcher.h"

/// The X server tells of clicks on X11 windows, Quorin's among them, and the desktop's shell of the others.
class WaylandPointerWatcher : public LinuxPointerWatcher
{
    Q_OBJECT

public:
    WaylandPointerWatcher(X11Connection& server, ShellWindows& windows)
        : LinuxPointerWatcher(server), m_windows(windows)
    {
        connect(&windows, &ShellWindows::clicked, this, [this](quint32 window) {
            if (window == 0 || window >= ShellWindows::noNumber)
                Q_EMIT pressed();
        });
    }

    QPoint place() const override { return m_windows.pointer().value_or(LinuxPointerWatcher::place()); }

private:
    ShellWindows& m_windows;
};
