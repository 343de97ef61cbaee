#pragma once

#include "ai/prompts/TextFormat.h"
#include "memory/UserMemoryFact.h"

namespace UserMemoryRetriever {
/// The facts for a text of this format that fit into so many tokens: those for the format first, then the general
/// ones, each by confidence and recency.
QList<UserMemoryFact> retrieve(const QList<UserMemoryFact>& facts, const TextFormat& format, qsizetype budget);
} // namespace UserMemoryRetriever
