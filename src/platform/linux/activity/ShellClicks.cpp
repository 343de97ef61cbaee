/*
 * Turns the shell's click and drag signals into click times per window and per process, and
 * announces when they may have selected text.
 */
#include "platform/linux/activity/ShellClicks.h"

#include "platform/linux/wayland/ShellWindows.h"

using namespace std::chrono_literals;

ShellClicks::ShellClicks(ShellWindows& windows)
{
    connect(&windows, &ShellWindows::clicked, this, [this](quint32 window, TimePoint moment, qint64 processId) {
        constexpr auto doubleClick = 500ms;
        // A window's first click is compared with the clock's epoch, so it doesn't pass for a
        // double click.
        if (moment < m_byWindow.value(window) + doubleClick)
            Q_EMIT maybeSelected(window, moment);
        m_lastWindow = window;
        m_byWindow[window] = m_byProcess[processId] = moment;
    });
    connect(&windows, &ShellWindows::dragged, this,
            [this] { Q_EMIT maybeSelected(m_lastWindow, m_byWindow.value(m_lastWindow)); });
}
