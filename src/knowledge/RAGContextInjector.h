#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The part of a prompt that comes from the user's files.
namespace RAGContextInjector {
/// Whether there's any knowledge, and a request like this to this provider may include it.
bool shouldInjectRAG(const PromptRequest& request);

/// Puts the passages that match the request before the prompt. Returns the prompt unchanged if no passages match or
/// none may be included. The first call waits until the index has been read. Throws a RAGError if the search fails.
Task<QString> prependContext(QString prompt, PromptRequest request, std::stop_token stop = {});
} // namespace RAGContextInjector
