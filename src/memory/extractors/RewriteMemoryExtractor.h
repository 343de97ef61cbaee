#pragma once

#include "ai/prompts/RewriteAction.h"

namespace RewriteMemoryExtractor {
/// Learns a style the fifth time it's used, and an instruction in the user's own words the third time.
void recordAction(const RewriteAction& action);
} // namespace RewriteMemoryExtractor
