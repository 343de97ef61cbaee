#include "ai/backends/BusyRetries.h"

#include "ui/labels/WaitReason.h"

Task<bool> BusyRetries::waitAfter(AIServiceError refusal, std::stop_token stop)
{
    // A dictation can be pasted as it was heard, so it doesn't wait for long.
    const bool isPauseKnown = refusal.pause > 0s;
    const int maxCount = m_isLongTask && isPauseKnown ? 4 : 2;
    if (refusal.kind != AIServiceError::Kind::rateLimit || refusal.pause > (m_isLongTask ? 60s : 5s) ||
        m_count >= maxCount)
        co_return false;
    ++m_count;
    const auto reason = WaitReason::shared().hold(qtTrId("loading.limit").arg(info(m_provider).displayName), 1s);
    co_await sleepFor(isPauseKnown ? refusal.pause : m_count * m_firstPause, std::move(stop));
    co_return true;
}
