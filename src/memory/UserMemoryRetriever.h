#pragma once

#include "ai/prompts/TextFormat.h"
#include "memory/UserMemoryFact.h"

namespace UserMemoryRetriever {
/// Chooses facts for text of this format, up to this number of tokens. Facts for the format come first, then general
/// ones, both sorted by confidence and recency.
QList<UserMemoryFact> retrieve(const QList<UserMemoryFact>& facts, const TextFormat& format, qsizetype budget);
} // namespace UserMemoryRetriever
