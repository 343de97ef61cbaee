#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The knowledge block of a prompt.
namespace RAGContextInjector {
/// Whether there is knowledge, and a request of this kind to this provider may carry it.
bool shouldInjectRAG(const PromptRequest& request);

/// The prompt behind the passages that match the request, or as it was when it may carry none or none matches. The
/// first call waits until the index is read.
Task<QString> prependContext(QString prompt, PromptRequest request, std::stop_token stop = {});
} // namespace RAGContextInjector
