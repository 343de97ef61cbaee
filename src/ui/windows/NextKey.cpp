/*
 * After `await`, compares the time of the last typed key with `m_start` every 200 ms, and reports
 * the first later one.
 */
#include "ui/windows/NextKey.h"

#include "platform/KeyWatcher.h"

#include <algorithm>

NextKey::NextKey()
{
    m_pollTimer.setInterval(std::chrono::milliseconds(200));
    connect(&m_pollTimer, &QTimer::timeout, this, [this] {
        if (KeyWatcher::shared().lastTyped() <= m_start)
            return;
        // Stops before the signal, so that a handler can call `await` again.
        cancel();
        Q_EMIT pressed();
    });
}

void NextKey::await()
{
    m_start = std::max(KeyWatcher::shared().lastTyped(), std::chrono::steady_clock::now());
    m_pollTimer.start();
}
