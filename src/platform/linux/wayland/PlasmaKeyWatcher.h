#pragma once

#include "platform/linux/x11/LinuxKeyWatcher.h"

/// KWin shows an X11 program the keys that write nothing, Return among them, and those that are pressed with Ctrl, Alt,
/// or Super. Of letters for other programs, it only tells that the user does something.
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
