#pragma once

#include "platform/WindowCamera.h"

struct ScriptedCamera : WindowCamera
{
    int pictures = 0;
    bool isMinimised = false;

    Task<QImage> picture(Application) override
    {
        ++pictures;
        co_return isMinimised ? QImage() : QImage(1, 1, QImage::Format_RGB32);
    }
};
