#pragma once

#include "ai/AIServiceError.h"
#include "base/Task.h"

/// Until the user has a language model. To somebody who has never heard of Ollama, "Ollama isn't running" explains
/// nothing.
namespace FirstModel {
/// Whether any model has ever answered here.
bool hasAnswered();
void noteAnswer();

/// Whether a request has failed like this because the user has no model yet. Otherwise they need the reason.
Task<bool> isMissing(AIServiceError::Kind failure);
/// Leads them to the settings. The words are those that got no answer, and are on the clipboard.
Task<> offer(QString words = {});
} // namespace FirstModel
