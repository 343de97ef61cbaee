#pragma once

#include "ai/OllamaModelKnowledge.h"
#include "config/AIProvider.h"

namespace MemoryTokenBudget {
/// How many tokens of facts a prompt may carry: fewer for a small model, and beside a knowledge block.
inline int tokenBudget(AIProvider provider, const QString& model, bool ragActive)
{
    const bool isSmall = provider != AIProvider::ollama || OllamaModelKnowledge::isSmallModel(model);
    const int budget = !info(provider).isLocal ? 2000 : isSmall ? 500 : 1500;
    return ragActive ? budget * 7 / 10 : budget;
}
} // namespace MemoryTokenBudget
