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

    /// If the desktop requires permission for pictures, makes it ask now, while the user is working in one of Quorin's
    /// windows. It asks only once.
    virtual Task<> askPermission() { co_return; }
    /// A picture of only this application's window, even if it's covered or partly off the screen. Null if the window
    /// is gone or minimized, or if the desktop doesn't allow pictures.
    virtual Task<QImage> picture(Application application) = 0;
};
