#include "app/TerminationSignals.h"

#include <csignal>
#include <sys/eventfd.h>
#include <unistd.h>

namespace {
/// A signal handler can call almost nothing, so it only increments this counter, which wakes the event loop.
int wakeUp()
{
    static const int descriptor = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    return descriptor;
}

void handle(int)
{
    eventfd_write(wakeUp(), 1);
}
} // namespace

TerminationSignals::TerminationSignals() : m_notifier(wakeUp(), QSocketNotifier::Read)
{
    connect(&m_notifier, &QSocketNotifier::activated, this, [this] {
        eventfd_t count = 0;
        eventfd_read(wakeUp(), &count);
        Q_EMIT received();
    });
    struct sigaction action = {};
    action.sa_handler = handle;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGTERM, SIGINT})
        sigaction(signal, &action, nullptr);
    action.sa_handler = [](int) {}; // not SIG_IGN, because the programs that Quorin starts would inherit it
    for (const int signal : {SIGHUP, SIGPIPE})
        sigaction(signal, &action, nullptr);
}
