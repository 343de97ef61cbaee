/*
 * Counts picture requests, and returns a null image for a minimized window and a single pixel
 * otherwise.
 */
#pragma once

#include "platform/WindowCamera.h"

struct ScriptedCamera : WindowCamera
{
    int pictureCount = 0;
    bool isMinimized = false;

    Task<QImage> picture(Application) override
    {
        ++pictureCount;
        co_return isMinimized ? QImage() : QImage(1, 1, QImage::Format_RGB32);
    }
};
