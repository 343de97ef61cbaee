#pragma once

#include "platform/HistoryChord.h"

#include <chrono>

/// A grab of the X server's would leave the V to the Wayland program in front. Plasma's own shortcut doesn't, and its
/// user can change it.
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
        m_released = std::chrono::steady_clock::now();
    }

private:
    bool m_isClaimed = false;
    bool m_isHeld = false;
    std::chrono::steady_clock::time_point m_released;
};
