/*
 * Emits `timeout` when the system's clock reaches a given time, using a Linux timer descriptor
 * that Qt's event loop watches.
 */
#include "platform/WallClockTimer.h"

#include <sys/timerfd.h>
#include <unistd.h>

WallClockTimer::WallClockTimer()
    : m_descriptor(timerfd_create(CLOCK_REALTIME, TFD_NONBLOCK | TFD_CLOEXEC)),
      m_notifier(m_descriptor, QSocketNotifier::Read)
{
    connect(&m_notifier, &QSocketNotifier::activated, this, [this] {
        quint64 times = 0;
        // Reading also resets the descriptor. Otherwise it would stay readable and the notifier
        // would fire again and again.
        if (::read(m_descriptor, &times, sizeof times) > 0)
            Q_EMIT timeout();
    });
}

WallClockTimer::~WallClockTimer()
{
    m_notifier.setEnabled(false);
    ::close(m_descriptor);
}

void WallClockTimer::start(const QDateTime& time)
{
    // The empty interval makes it fire once. A time that has already passed fires immediately.
    const itimerspec when{.it_interval = {}, .it_value = {.tv_sec = time.toSecsSinceEpoch(), .tv_nsec = 0}};
    timerfd_settime(m_descriptor, TFD_TIMER_ABSTIME, &when, nullptr);
}
