#pragma once

#include "platform/HistoryChord.h"

#include <chrono>

/// Uses one of Plasma's own shortcuts, which users can change. If the X server grabbed the keys, the active Wayland
/// program would still receive the V.
class PlasmaHistoryChord : public HistoryChord
{
    Q_OBJECT

public:
    bool claim() override;

private Q_SLOTS:
    void press(const QString& program, const QString& shortcut);
    void release()
    {
        m_isHeld = false;
        m_lastReleased = std::chrono::steady_clock::now();
    }

private:
    bool m_isClaimed = false;
    bool m_isHeld = false;
    std::chrono::steady_clock::time_point m_lastReleased;
};
