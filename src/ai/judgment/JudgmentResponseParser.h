#pragma once

#include "ai/judgment/JudgmentResult.h"

namespace JudgmentResponseParser {
/// Never fails: a reply without a verdict counts as uncertain, and the reasoning says so.
JudgmentResult parse(const QString& reply, const QString& originalPrompt, const QString& primaryOutput,
                     JudgmentPath path);
} // namespace JudgmentResponseParser
