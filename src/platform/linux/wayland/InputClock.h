#pragma once

#include "base/Task.h"

#include <optional>

/// When the user last pressed a key or a button, or moved the pointer. In a Wayland session, no program is told more of
/// what they do in others.
class InputClock : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    /// Once the desktop has told of all that came before. Nothing when it doesn't answer.
    virtual std::optional<TimePoint> last() = 0;
    /// Shift, Ctrl, Alt and Super as far as the user holds them, as bits. Nothing where nobody tells.
    virtual std::optional<uint> modifiers() const { return std::nullopt; }
    /// Has `moved` tell of the next that they do.
    virtual void watch() = 0;

Q_SIGNALS:
    void moved();
};
