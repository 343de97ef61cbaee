#pragma once

#include "ai/AIService.h"

/// The model that some operating systems bring along. This one has none, and every request is told so.
class AppleIntelligenceService : public AIService
{
public:
    static bool isAvailable() { return false; }

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    Task<std::optional<QString>> checkConnection(std::stop_token stop = {}) override;

    AIProvider provider() const override { return AIProvider::appleIntelligence; }
    QString model() const override { return {}; }
    bool isSmallModel() const override { return true; }
    int maxOutputTokens() const override { return 0; }
};
