/*
 * Builds usage records, working out the price from the model catalog, and estimates token counts
 * from the length of a text.
 */
#include "ai/usage/UsageRecord.h"

#include "ai/models/ModelCatalog.h"
#include "base/text/Text.h"

#include <algorithm>

UsageRecord UsageRecord::forReply(AIProvider provider, const QString& model, const QString& requestType,
                                  int inputTokens, int outputTokens, double latencyMs)
{
    // The ID and the time come from the defaults of the members, so the time is that of the
    // answer, not of the question.
    return {.provider = provider,
            .providerName = info(provider).displayName.toString(),
            .modelName = model,
            .requestType = requestType,
            .inputTokens = inputTokens,
            .outputTokens = outputTokens,
            .latencyMs = latencyMs,
            .costUSD = ModelCatalog::cost(provider, model, inputTokens, outputTokens),
            .isLocal = info(provider).isLocal};
}

int estimatedTokens(const QString& text)
{
    // Rounds down, but never below 1: 11 characters give 2 tokens, and an empty text gives 1.
    return std::max(1, int(characterCount(text) / 4));
}
