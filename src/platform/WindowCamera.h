#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "platform/Service.h"

#include <QImage>

/// Takes pictures of other applications' windows.
class WindowCamera : public Service<WindowCamera>
{
public:
    static std::unique_ptr<WindowCamera> forThisDesktop();
    virtual ~WindowCamera() = default;

    /// Has a desktop that lets no program take pictures unasked put its one question to the user, who is at a window of
    /// Quorin's now.
    virtual Task<> askPermission() { co_return; }
    /// The application's window alone, also where it is covered or off the screen. Null when it is gone or minimised,
    /// and on a desktop that hands out no pictures.
    virtual Task<QImage> picture(Application application) = 0;
};
