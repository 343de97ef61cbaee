#include "platform/linux/wayland/GnomeActivity.h"

GnomeActivity::GnomeActivity(ShellWindows& windows)
{
    connect(&windows, &ShellWindows::modifiersChanged, this, [this](uint held) { m_modifiers = held; });
    connect(&windows, &ShellWindows::typed, this, [this](TimePoint moment) {
        if (moment > m_ownEnd)
            m_typed = moment;
    });
    connect(&windows, &ShellWindows::clicked, this,
            [this](quint32 window, TimePoint moment) { m_clicked[window] = moment; });
}

void GnomeActivity::noteOwnKeys(bool areComing)
{
    constexpr auto way = 50ms; // from the portal through the shell
    m_ownEnd = areComing ? TimePoint::max() : std::chrono::steady_clock::now() + way;
}
