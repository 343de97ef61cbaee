#pragma once

#include "ai/prompts/RewriteAction.h"

namespace RewriteMemoryExtractor {
/// Learns a style at its fifth use, and an instruction in the user's own words at its third.
void recordAction(const RewriteAction& action);
} // namespace RewriteMemoryExtractor
