#pragma once

#include "ai/AIServiceError.h"
#include "ai/prompts/TextFormat.h"
#include "base/Task.h"
#include "config/AIProvider.h"

/// Decides whether and when to repeat a request that a busy service has refused. Create one for each request.
///
/// Only repeat requests that were refused, never those that failed otherwise: the service may already have charged for
/// an answer.
class BusyRetries
{
public:
    /// `firstPause` is for services that don't say how long to wait.
    BusyRetries(AIProvider provider, const TextFormat& format, std::chrono::milliseconds firstPause = 1s)
        : m_provider(provider), m_isLongTask(format.isLongTask()), m_firstPause(firstPause)
    {
    }

    /// Waits, and then returns true if the request should be repeated. If a stop is requested during the wait, it also
    /// returns true, because the repeated request then fails as canceled.
    Task<bool> waitAfter(AIServiceError refusal, std::stop_token stop);

private:
    const AIProvider m_provider;
    const bool m_isLongTask;
    const std::chrono::milliseconds m_firstPause;
    int m_count = 0;
};
