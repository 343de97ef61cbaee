#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// Adds the text on the screen to prompts.
namespace ScreenContextInjector {
/// Whether there's recent text that this kind of request may send to this provider.
bool shouldInjectContext(const PromptRequest& request);

/// Puts the current text before the prompt, or returns the prompt unchanged. Doesn't wait for a capture.
QString prependContext(const QString& prompt, const PromptRequest& request);
} // namespace ScreenContextInjector
