#pragma once

#include "ai/backends/UnavailableAIService.h"

/// The operating system's on-device model. Linux has none, so it is never available.
class AppleIntelligenceService : public UnavailableAIService
{
public:
    static bool isAvailable() { return false; }

    AppleIntelligenceService()
        : UnavailableAIService(AIServiceError(AIServiceError::Kind::other, qtTrId("appleIntelligence.absent")))
    {
    }
};
