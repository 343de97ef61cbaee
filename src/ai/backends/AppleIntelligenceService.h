#pragma once

#include "ai/backends/UnavailableAIService.h"

/// The model that some operating systems bring along. This one has none.
class AppleIntelligenceService : public UnavailableAIService
{
public:
    static bool isAvailable() { return false; }

    AppleIntelligenceService()
        : UnavailableAIService(AIServiceError(AIServiceError::Kind::other, qtTrId("appleIntelligence.absent")))
    {
    }
};
