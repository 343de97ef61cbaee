#pragma once

#include "platform/linux/x11/LinuxKeyWatcher.h"

/// KWin shows X11 programs all keys that don't type anything, including Enter, and those that are pressed with Ctrl,
/// Alt, or Super. If the user types letters in a Wayland program, KWin only reports that they're doing something.
class PlasmaKeyWatcher : public LinuxKeyWatcher
{
public:
    explicit PlasmaKeyWatcher(X11Keyboard& keyboard);

    bool hasKey(const QString& name) override;
    TimePoint lastTyped() override;
    TimePoint lastMoveIn(const Application& window) override;
    TimePoint lastMoveAround(const Application& application) override;
    bool isKeyboardTaken(quint32 window) override;
};
