#include "ui/windows/Attention.h"

#include "platform/KeyWatcher.h"
#include "platform/Workspace.h"

#include <QEvent>
#include <QGuiApplication>
#include <QWidget>

using Clock = std::chrono::steady_clock;

namespace {
quint32 activeWindowId()
{
    return Attention::userWindow().value_or(Application()).window;
}

/// Remembers when the user last typed or clicked in one of Quorin's own windows or menus.
class OwnInput : public QObject
{
public:
    static inline Clock::time_point lastKey;
    static inline Clock::time_point lastClick; ///< an answer to a question counts as a click, too

private:
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() == QEvent::KeyPress)
            lastKey = Clock::now();
        else if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonRelease)
            lastClick = Clock::now();
        return false;
    }
};

/// `KeyWatcher` also reports the keys and clicks in Quorin, up to this much earlier or later than Qt does.
constexpr auto maxTimeDifference = 500ms;
} // namespace

// Ask for the latest key first. Otherwise, the key that started the request would look like a later one.
Attention::Attention()
    : m_window(activeWindowId()), m_requestTime(std::max(KeyWatcher::shared().lastTyped(), Clock::now()))
{
}

void Attention::noteDictationEnd(std::optional<Application> target)
{
    m_lastDictationEnd = Clock::now();
    m_lastTarget = std::move(target);
}

std::optional<Application> Attention::interruptedWindow()
{
    const quint32 active = activeWindowId();
    const bool isInterrupted = Clock::now() - m_lastDictationEnd < 1s && QWidget::find(active);
    return isInterrupted && m_lastTarget && m_lastTarget->window != active ? m_lastTarget : std::nullopt;
}

bool Attention::isUserWaiting() const
{
    // Plasma releases all keys when a window takes the focus, which would end the next dictation.
    return !KeyWatcher::shared().isHoldKeyDown() && m_lastDictation <= m_requestTime &&
           KeyWatcher::shared().lastTyped() <= std::max(m_requestTime, OwnInput::lastClick + maxTimeDifference) &&
           activeWindowId() == m_window;
}

Task<> Attention::waitForPause(std::stop_token stop) const
{
    constexpr auto pause = 700ms;
    const Clock::time_point requestTime = m_requestTime;
    const quint32 window = m_window;
    for (;;) {
        const Clock::time_point lastTyped = KeyWatcher::shared().lastTyped();
        auto timeLeft = std::chrono::ceil<std::chrono::milliseconds>(lastTyped + pause - Clock::now());
        if (lastTyped <= requestTime || timeLeft <= 0ms) {
            if (!KeyWatcher::shared().isHoldKeyDown() && !KeyWatcher::shared().isKeyboardTaken(window))
                co_return;
            timeLeft = 100ms;
        }
        if (!co_await sleepFor(timeLeft, stop))
            co_return;
    }
}

std::optional<Application> Attention::userWindow()
{
    return m_userWindow ? m_userWindow : Workspace::shared().frontmostApplication();
}

bool Attention::wasLastKeyInQuorin()
{
    return OwnInput::lastKey > KeyWatcher::shared().lastTyped() - maxTimeDifference;
}

bool Attention::wasKeyPressedInQuorin(std::chrono::seconds period)
{
    return OwnInput::lastKey != Clock::time_point() && Clock::now() - OwnInput::lastKey < period;
}

bool Attention::isTypingElsewhere(std::chrono::seconds period)
{
    if (KeyWatcher::shared().isHoldKeyDown())
        return true;
    if (QGuiApplication::focusWindow() || wasLastKeyInQuorin())
        return false;
    // A click in Quorin may also be reported as a key in another program.
    const Clock::time_point lastTyped = KeyWatcher::shared().lastTyped();
    return OwnInput::lastClick < lastTyped - maxTimeDifference && Clock::now() - lastTyped < period;
}

void Attention::noteAnswer()
{
    OwnInput::lastClick = Clock::now();
}

void Attention::startTracking()
{
    static auto* const ownInput = new OwnInput;
    qGuiApp->installEventFilter(ownInput);
}
