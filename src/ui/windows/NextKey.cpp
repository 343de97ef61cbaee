#include "ui/windows/NextKey.h"

#include "platform/KeyWatcher.h"

#include <algorithm>

NextKey::NextKey()
{
    m_looking.setInterval(std::chrono::milliseconds(200));
    connect(&m_looking, &QTimer::timeout, this, [this] {
        if (KeyWatcher::shared().lastTyped() <= m_since)
            return;
        forget();
        Q_EMIT pressed();
    });
}

void NextKey::await()
{
    m_since = std::max(KeyWatcher::shared().lastTyped(), std::chrono::steady_clock::now());
    m_looking.start();
}
