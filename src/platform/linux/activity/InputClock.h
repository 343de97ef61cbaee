#pragma once

#include "base/Task.h"

#include <optional>

/// When the user last pressed a key or a button, or moved the pointer. In a Wayland session, that's all that programs
/// learn about what the user does in other programs.
class InputClock : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    /// Returns nothing if the desktop doesn't answer.
    virtual std::optional<TimePoint> lastActivity() = 0;
    /// Makes `activityDetected` report the next activity.
    virtual void watch() = 0;

Q_SIGNALS:
    void activityDetected();
};
