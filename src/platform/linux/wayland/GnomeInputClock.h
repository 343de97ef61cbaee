/*
 * Derives the last activity from the shell's idle time, and reports the next one when watched.
 */
#pragma once

#include "platform/linux/wayland/InputClock.h"

class GnomeInputClock : public InputClock
{
    Q_OBJECT

public:
    GnomeInputClock();

    std::optional<TimePoint> last() override;
    void watch() override;

private Q_SLOTS:
    void fire();

private:
    Task<> addWatch();

    bool m_isWatching = false;
};
