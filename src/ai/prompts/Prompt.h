#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The finished prompt of a request: the text with the background before it, wrapped in the instruction for its format.
/// A `rawPrompt` gets no instruction.
///
/// A block goes with it when nobody objects: the feature that asks (`FormattingContext::background`), the back-end
/// (`blocks`), this function (a short message gets no knowledge), the user's settings (each `PromptEnricher`) and the
/// search for secrets (`PromptEnrichers::background`). The user's name is no block: the instruction for a mail
/// holds it.
Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
