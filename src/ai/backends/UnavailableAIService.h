/*
 * Stands in for a model by keeping one error, which `reply` throws and `checkConnection` returns,
 * so that callers need no special case.
 */
#pragma once

#include "ai/AIService.h"

/// Used when there's no usable language model. Every request fails and says why.
class UnavailableAIService : public AIService
{
public:
    explicit UnavailableAIService(AIServiceError reason) : m_reason(std::move(reason)) {}

    Task<AIReply> reply(QString, FormattingContext, std::stop_token) override
    {
        throw m_reason;
        // Never reached, but without a co_return this would be no coroutine and would throw during
        // the call itself.
        co_return {};
    }
    Task<std::optional<AIServiceError>> checkConnection(std::stop_token) override { co_return m_reason; }
    AIProvider provider() const override { return AIProvider::appleIntelligence; }
    QString model() const override { return {}; }
    bool isSmallModel() const override { return true; }
    int maxOutputTokens() const override { return 0; }

private:
    const AIServiceError m_reason;
};
