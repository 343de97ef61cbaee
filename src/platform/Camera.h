#pragma once

#include "base/Error.h"
#include "base/Task.h"
#include "platform/Service.h"

#include <QImage>

/// The message is the reason that the system gives.
class CameraError : public Error
{
public:
    enum class Kind {
        missing,
        unavailable, ///< in use, forbidden, or unplugged
        unsupported, ///< the camera has no picture format that Quorin can read
    };

    explicit CameraError(Kind kind, const QString& reason = {}) : Error(reason), kind(kind) {}

    const Kind kind;
};

/// The computer's first camera.
class Camera : public Service<Camera>
{
public:
    static std::unique_ptr<Camera> forThisDesktop();
    virtual ~Camera() = default;

    /// Passes on frames until a stop is requested, and none after that. Throws a CameraError.
    virtual Task<> streamFrames(std::function<void(const QImage&)> onFrame, std::stop_token stop) = 0;
};
