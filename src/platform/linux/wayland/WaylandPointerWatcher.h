#pragma once

#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/LinuxPointerWatcher.h"

#include <optional>

/// The X server reports clicks in Quorin's own windows, and the desktop's shell reports all others.
class WaylandPointerWatcher : public LinuxPointerWatcher
{
public:
    WaylandPointerWatcher(X11Connection& server, ShellWindows& windows)
        : LinuxPointerWatcher(server), m_windows(windows)
    {
        UserActivity::shared(); // create it first, so that it knows about each click before anybody asks
        // The shell reports the pointer's place up to 200 ms late. For a click in an X11 window, the X server knows it.
        connect(this, &PointerWatcher::pressed, this, [this](quint64 time) {
            if (time)
                m_pressedAt = LinuxPointerWatcher::position();
        });
        connect(&windows, &ShellWindows::pointerUsed, this, [this] { m_pressedAt.reset(); });
        connect(&windows, &ShellWindows::clicked, this, [this] { Q_EMIT pressed(); });
    }

    QPoint position() const override
    {
        return m_pressedAt ? *m_pressedAt : m_windows.pointer().value_or(LinuxPointerWatcher::position());
    }

private:
    ShellWindows& m_windows;
    std::optional<QPoint> m_pressedAt; ///< in an X11 window, until the shell reports the pointer again
};
