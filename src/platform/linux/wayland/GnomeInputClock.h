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
    void fire(uint watch);

private:
    Task<> addWatch();

    bool m_isWatching = false;
    uint m_watch = 0; ///< the desktop's number for it
};
