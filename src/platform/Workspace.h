#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "platform/Service.h"

#include <optional>
#include <QRect>

/// The applications on the screen.
class Workspace : public Service<Workspace>
{
public:
    static std::unique_ptr<Workspace> forThisDesktop();
    virtual ~Workspace() = default;

    /// The one whose window has the keyboard. Quorin's own windows count, too.
    virtual std::optional<Application> frontmostApplication() = 0;
    /// One for each window that is on the screen, the topmost first; without panels and the desktop itself.
    virtual QList<Application> shownApplications() = 0;
    /// Whether the user may have turned from it to another one since then, where the desktop names neither.
    virtual Task<bool> mayBeLeft(Application, std::chrono::steady_clock::time_point) { co_return false; }
    /// Empty when the window is gone.
    virtual QString windowTitle(const Application& application) = 0;
    /// Where its window lies, as Qt counts; an empty place when the window is gone.
    virtual QRect place(const Application& application) = 0;
    /// Whether its window lies above others that have the keyboard, as a video call does.
    virtual bool isKeptOnTop(const Application& application) = 0;
    /// Brings the application's window to the front, from another desktop or the task bar as well. True once it has the
    /// keyboard; false when it is gone or something else keeps the keyboard.
    virtual Task<bool> activate(Application application) = 0;
    /// Puts a window that is being opened above the others, and leaves the keyboard where it is. False where it can't,
    /// and the user may not see the window.
    virtual Task<bool> raise(quint32 window) = 0;
};
