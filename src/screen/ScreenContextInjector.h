#pragma once

#include "ai/prompts/PromptEnrichers.h"

/// The screen block of a prompt.
namespace ScreenContextInjector {
/// Whether there is a fresh text, and a request of this kind to this provider may carry it.
bool shouldInjectContext(const PromptRequest& request);

/// The prompt behind the text that is there now, or as it was. Waits for no capture.
QString prependContext(const QString& prompt, const PromptRequest& request);
} // namespace ScreenContextInjector
