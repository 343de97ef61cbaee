#include "ui/windows/Attention.h"

#include "platform/KeyWatcher.h"
#include "platform/Workspace.h"

#include <QGuiApplication>
#include <QWindow>

using Clock = std::chrono::steady_clock;

namespace {
quint32 windowInFront()
{
    return Workspace::shared().frontmostApplication().value_or(Application()).window;
}

Clock::time_point lostKeyboard; ///< when the last of Quorin's windows did
} // namespace

// The newest keys are asked for first, or the one that began the request would seem to have followed it.
Attention::Attention() : m_window(windowInFront()), m_since(std::max(KeyWatcher::shared().lastTyped(), Clock::now())) {}

bool Attention::isHeld() const
{
    return KeyWatcher::shared().lastTyped() <= m_since && windowInFront() == m_window;
}

Task<> Attention::typingPaused(std::stop_token stop) const
{
    constexpr auto pause = 700ms;
    const Clock::time_point since = m_since;
    for (;;) {
        const Clock::time_point typed = KeyWatcher::shared().lastTyped();
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(typed + pause - Clock::now());
        if (typed <= since || left <= 0ms || !co_await sleepFor(left, stop))
            co_return;
    }
}

bool Attention::isElsewhere(std::chrono::seconds lately)
{
    const Clock::time_point typed = KeyWatcher::shared().lastTyped();
    return !QGuiApplication::focusWindow() && typed > lostKeyboard && Clock::now() - typed < lately;
}

void Attention::follow()
{
    QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, [](const QWindow* window) {
        if (!window)
            lostKeyboard = Clock::now();
    });
}
