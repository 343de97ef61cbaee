#include "ui/windows/Attention.h"

#include "platform/KeyWatcher.h"
#include "platform/Workspace.h"

#include <QEvent>
#include <QGuiApplication>

using Clock = std::chrono::steady_clock;

namespace {
quint32 windowInFront()
{
    return Workspace::shared().frontmostApplication().value_or(Application()).window;
}

/// Notes when a key was pressed for a window or a menu of Quorin's.
class OwnKeys : public QObject
{
public:
    static inline Clock::time_point lastPressed;

private:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::KeyPress)
            lastPressed = Clock::now();
        return false;
    }
};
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

bool Attention::wasLastKeyOwn()
{
    // The same key is noted at both places, in either order.
    return OwnKeys::lastPressed > KeyWatcher::shared().lastKey() - 500ms;
}

bool Attention::wasHere(std::chrono::seconds lately)
{
    return OwnKeys::lastPressed != Clock::time_point() && Clock::now() - OwnKeys::lastPressed < lately;
}

bool Attention::isElsewhere(std::chrono::seconds lately)
{
    return !QGuiApplication::focusWindow() && !wasLastKeyOwn() &&
           Clock::now() - KeyWatcher::shared().lastTyped() < lately;
}

void Attention::follow()
{
    static auto* const ownKeys = new OwnKeys;
    qGuiApp->installEventFilter(ownKeys);
}
