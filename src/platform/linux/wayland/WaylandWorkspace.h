/*
 * Leaves a window to the base class or to the shell, depending on its number: `activate` treats
 * those from `ShellWindows::firstNonX11Number` on as the shell's.
 */
#pragma once

#include "base/OneAtATime.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/x11/LinuxWorkspace.h"

/// Handles X11 windows, including Quorin's own, as in an X11 session. The desktop's shell reports the others.
class WaylandWorkspace : public LinuxWorkspace
{
public:
    WaylandWorkspace(X11Connection& server, ShellWindows& windows) : LinuxWorkspace(server), m_windows(windows) {}

    std::optional<Application> frontmostApplication() override;
    QList<Application> shownApplications() override;
    bool canActivate(const Application& application) override;
    Task<bool> mayHaveLeft(Application application, std::chrono::steady_clock::time_point since) override;
    QString windowTitle(const Application& application) override;
    QRect geometry(const Application& application) override;
    bool isAlwaysOnTop(const Application& application) override;
    Task<bool> activate(Application application) override;
    Task<bool> raise(quint32 window) override;

private:
    // Isn't owned, so it has to outlive this object.
    ShellWindows& m_windows;
    // `activate` holds a turn until it returns, so that two requests don't compete for the front.
    OneAtATime m_activations;
};
