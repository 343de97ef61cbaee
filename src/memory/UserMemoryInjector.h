#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The memory block of a prompt.
namespace UserMemoryInjector {
/// Whether memory is on, and privacy mode lets this model read about the user.
bool mayTell(AIProvider provider, const QString& model);

/// Whether there are facts, and a request of this kind to this provider may carry them.
bool shouldInjectMemory(const PromptRequest& request);

/// The prompt behind the facts that suit it, which are marked as used; or the prompt as it was.
QString prependMemory(const QString& prompt, const PromptRequest& request);
} // namespace UserMemoryInjector
