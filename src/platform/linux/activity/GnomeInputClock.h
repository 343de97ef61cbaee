/*
 * Asks Mutter's idle monitor over D-Bus when the user was last active, and to signal their next
 * activity.
 */
#pragma once

#include "platform/linux/activity/InputClock.h"

class GnomeInputClock : public InputClock
{
    Q_OBJECT

public:
    GnomeInputClock();

    std::optional<TimePoint> lastActivity() override;
    void watch() override;

private Q_SLOTS:
    void watchFired();

private:
    Task<> addWatch();

    bool m_isWatching = false;
};
