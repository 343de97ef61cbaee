/*
 * Fails every request and connection check with the same message, since there is no on-device
 * model to ask.
 */
#include "ai/backends/AppleIntelligenceService.h"

Task<AIReply> AppleIntelligenceService::reply(QString, FormattingContext, std::stop_token)
{
    throw AIServiceError(AIServiceError::Kind::other, qtTrId("appleIntelligence.absent"));
    co_return {};
}

Task<std::optional<QString>> AppleIntelligenceService::checkConnection(std::stop_token)
{
    co_return qtTrId("appleIntelligence.absent");
}
