#pragma once

#include "ai/PromptEnrichers.h"

/// The finished prompt of a request: the context blocks, then the text wrapped in the instruction for its format.
/// A `rawPrompt` gets no instruction, a request of the chat no blocks.
Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
