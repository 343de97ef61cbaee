#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The finished prompt of a request: the text with those of the blocks before it that its context asks for, wrapped in
/// the instruction for its format. A `rawPrompt` gets no instruction, a short message no knowledge.
Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
