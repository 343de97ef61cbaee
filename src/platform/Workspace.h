#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "platform/Service.h"

#include <optional>
#include <QRect>

/// The applications with windows on the screen.
class Workspace : public Service<Workspace>
{
public:
    static std::unique_ptr<Workspace> forThisDesktop();
    virtual ~Workspace() = default;

    /// The application with the keyboard focus. Quorin's own windows count, too.
    virtual std::optional<Application> frontmostApplication() = 0;
    /// An entry for each window on the screen, topmost first. Leaves out panels and the desktop itself.
    virtual QList<Application> shownApplications() = 0;
    /// Whether `activate` can switch to this application from one of Quorin's windows. If not, the application becomes
    /// active when that window closes.
    virtual bool canActivate(const Application&) { return true; }
    /// For desktops that don't say which application is active: whether the user may have switched from this one to
    /// another since that time.
    virtual Task<bool> mayHaveLeft(Application, std::chrono::steady_clock::time_point) { co_return false; }
    /// Empty if the window is gone.
    virtual QString windowTitle(const Application& application) = 0;
    /// The window's position and size in Qt's coordinates. Empty if the window is gone.
    virtual QRect geometry(const Application& application) = 0;
    /// Whether its window is always on top, like some video calls.
    virtual bool isAlwaysOnTop(const Application& application) = 0;
    /// Brings the application's window to the front, even from another workspace or the taskbar. Returns true once it
    /// has the keyboard focus, or false if it's gone or something else keeps the focus.
    virtual Task<bool> activate(Application application) = 0;
    /// The number of the current virtual desktop. Nothing if there's only one.
    virtual std::optional<quint32> desktop() { return std::nullopt; }
    virtual void showDesktop(quint32) {}
    /// Puts a window that is just opening above the others, without changing the keyboard focus. Returns false if that
    /// isn't possible, so that the user may not see the window.
    virtual Task<bool> raise(quint32 window) = 0;
};
