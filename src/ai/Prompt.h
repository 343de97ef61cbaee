#pragma once

#include "ai/PromptEnrichers.h"

/// The finished prompt of a request: the text in the instruction that its format asks for, behind the context blocks.
/// A `rawPrompt` gets no instruction, a request of the chat no blocks.
Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
