/*
 * Hands a dictated text to the poll that is waiting for it. Both sides share `m_waiter`, which
 * points to a local variable of the suspended poll: the router stores the text there and ends the
 * wait early.
 */
#include "companion/editor/CompanionExtensionVoiceHub.h"

using namespace Qt::StringLiterals;

CompanionExtensionVoiceHub& CompanionExtensionVoiceHub::shared()
{
    static auto* const instance = new CompanionExtensionVoiceHub;
    return *instance;
}

Task<std::optional<CompanionExtensionVoiceHub::VoiceResult>>
CompanionExtensionVoiceHub::awaitVoiceResult(std::chrono::milliseconds timeout, std::stop_token stop)
{
    if (stop.stop_requested()) // a poll whose client is gone must not end another one
        co_return {};
    Waiter waiter;
    if (Waiter* const older = std::exchange(m_waiter, &waiter))
        older->end.request_stop();
    const std::stop_callback gone(stop, [&waiter] { waiter.end.request_stop(); });
    co_await sleepFor(timeout, waiter.end.get_token());
    // Clears the pointer before `waiter` goes away, unless a newer poll has already put its own
    // there.
    if (m_waiter == &waiter)
        m_waiter = nullptr;
    co_return waiter.result;
}

Task<bool> CompanionExtensionVoiceHub::routeIfPossible(QString text, QString targetBundleID)
{
    // A waiter that was already stopped may hold an earlier text, which must not be overwritten.
    if (!m_waiter || m_waiter->end.stop_requested() || !targetBundleID.contains("vscode"_L1, Qt::CaseInsensitive))
        co_return false;
    const FirstEvent confirm;
    m_waiter->result = {std::move(text), confirm};
    m_waiter->end.request_stop();
    co_return co_await confirm.future();
}
