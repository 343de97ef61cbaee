#pragma once

#include "ai/prompts/FormattingContext.h"

namespace InputMemoryExtractor {
/// Learns the user's greeting, their signature, and how they spell terms, from what a model made of a dictated or typed
/// text.
void extract(const QString& input, const QString& output, const FormattingContext& context);
} // namespace InputMemoryExtractor
