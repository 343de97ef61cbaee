#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The finished prompt of a request: the text with the context blocks before it, wrapped in the instruction for its
/// format. A `rawPrompt` gets no instruction, a request of the chat no blocks, a short message no knowledge.
Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});

/// Whether learned facts and the screen's text belong in such a request. They don't in a translation, in the chat, and
/// in what Quorin asks for its own purposes.
bool takesPersonalContext(const FormattingContext& context);
