#pragma once

#include "platform/linux/x11/LinuxWindowCamera.h"

/// Cuts the windows of Wayland programs out of a picture of the screen, which the desktop takes.
class PortalCamera : public LinuxWindowCamera
{
public:
    using LinuxWindowCamera::LinuxWindowCamera;

    Task<> askPermission() override;
    Task<QImage> picture(Application application) override;
};
