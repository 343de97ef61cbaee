#pragma once

#include "platform/linux/x11/LinuxKeyWatcher.h"

/// KWin shows an X11 program the modifiers, and what is pressed with one. Of plain typing it only tells that the user
/// does something.
class PlasmaKeyWatcher : public LinuxKeyWatcher
{
    Q_OBJECT

public:
    explicit PlasmaKeyWatcher(X11Keyboard& keyboard);

    std::chrono::steady_clock::time_point lastTyped() override;
    std::chrono::steady_clock::time_point lastTurned(const Application& application) override;
    std::chrono::steady_clock::time_point lastPlacedCaret(const Application& application) override;
    std::chrono::steady_clock::time_point lastWorkedIn(const Application& application) override
    {
        return KeyWatcher::lastWorkedIn(application);
    }
    std::chrono::steady_clock::time_point lastKey() override;
    bool isBehindWord(const Application& application) override { return KeyWatcher::isBehindWord(application); }

private:
    bool m_isChordHeld = false;
};
