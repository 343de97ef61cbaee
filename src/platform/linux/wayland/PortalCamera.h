#pragma once

#include "platform/linux/x11/LinuxWindowCamera.h"

/// For the windows of Wayland programs, this crops a screenshot that the desktop takes.
class PortalCamera : public LinuxWindowCamera
{
public:
    using LinuxWindowCamera::LinuxWindowCamera;

    Task<> askPermission() override;
    Task<QImage> picture(Application application) override;
};
