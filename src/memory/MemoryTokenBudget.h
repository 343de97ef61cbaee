#pragma once

#include "ai/models/OllamaModelKnowledge.h"
#include "config/AIProvider.h"

namespace MemoryTokenBudget {
/// How many tokens of facts a prompt may include. Small models get fewer, and so do prompts with a knowledge
/// block.
inline int tokenBudget(AIProvider provider, const QString& model, bool ragActive)
{
    int budget = 2000;
    if (info(provider).isLocal)
        budget = provider == AIProvider::ollama && !OllamaModelKnowledge::isSmallModel(model) ? 1500 : 500;
    return ragActive ? budget * 7 / 10 : budget;
}
} // namespace MemoryTokenBudget
