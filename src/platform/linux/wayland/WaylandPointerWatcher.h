#pragma once

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/x11/LinuxPointerWatcher.h"

#include <QWidget>

/// The X server tells of clicks on Quorin's own windows, and the desktop's shell of the others.
class WaylandPointerWatcher : public LinuxPointerWatcher
{
    Q_OBJECT

public:
    WaylandPointerWatcher(X11Connection& server, ShellWindows& windows)
        : LinuxPointerWatcher(server), m_windows(windows)
    {
        UserActivity::shared(); // hears of each click first, and is asked about it
        const auto note = [this](quint32 window) {
            if (!QWidget::find(window))
                Q_EMIT pressed();
        };
        connect(&windows, &ShellWindows::clicked, this, note);
        connect(&windows, &ShellWindows::used, this, note); // GNOME says later whether a click has moved the cursor
    }

    QPoint place() const override { return m_windows.pointer().value_or(LinuxPointerWatcher::place()); }

private:
    ShellWindows& m_windows;
};
