#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// Builds the finished prompt of a request: the text with the background before it and the instruction for its format
/// around it. A `rawPrompt` doesn't get an instruction.
///
/// A block of background is only included if all of these agree: the feature (`FormattingContext::background`), the
/// backend (`blocks`), this function (short messages don't need knowledge), the user's settings (each
/// `PromptEnricher`), and the search for secrets (`PromptEnrichers::background`). The user's name isn't a block; it's
/// part of the instruction for an email.
Task<PromptText> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
