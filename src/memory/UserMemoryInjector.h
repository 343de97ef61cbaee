#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The part of a prompt that says what Quorin knows about the user.
namespace UserMemoryInjector {
/// Whether memory is turned on, and privacy mode allows this model to read about the user.
bool mayShareWith(AIProvider provider, const QString& model);

/// Whether there are any facts, and this request to this provider may include them.
bool shouldInjectMemory(const PromptRequest& request);

/// Puts matching facts before the prompt, and marks them as used. If there are none, returns the prompt unchanged.
QString prependMemory(const QString& prompt, const PromptRequest& request);
} // namespace UserMemoryInjector
