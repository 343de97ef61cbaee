#pragma once

#include "platform/linux/x11/LinuxKeyWatcher.h"

/// KWin shows X11 programs all keys that don't type anything, including Enter, and those that are pressed with Ctrl,
/// Alt, or Super. If the user types letters in a Wayland program, KWin only reports that they're doing something.
class PlasmaKeyWatcher : public LinuxKeyWatcher
{
    Q_OBJECT

public:
    explicit PlasmaKeyWatcher(X11Keyboard& keyboard);

    std::chrono::steady_clock::time_point lastTyped() override;
    std::chrono::steady_clock::time_point lastTurned(const Application& application) override;
    std::chrono::steady_clock::time_point lastPlacedCaret(const Application& application) override;
    std::chrono::steady_clock::time_point lastWorkedIn(const Application& application) override;
    std::chrono::steady_clock::time_point lastKey() override;
    bool isBehindWord(const Application& application) override;
};
