#pragma once

#include "platform/WindowCamera.h"

class X11Connection;

/// Uses the Composite extension, because a screenshot would also show what covers the window.
class LinuxWindowCamera : public WindowCamera
{
public:
    explicit LinuxWindowCamera(X11Connection& server) : m_server(server) {}

    Task<QImage> picture(Application application) override;

private:
    bool hasComposite();
    QImage pixelsOf(quint32 window);

    X11Connection& m_server;
};
