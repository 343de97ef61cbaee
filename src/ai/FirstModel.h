#pragma once

#include "ai/AIServiceError.h"
#include "base/Task.h"

/// Helps users who don't have a language model yet. If they've never heard of Ollama, "Ollama isn't running" doesn't
/// explain anything.
namespace FirstModel {
/// Whether any model has ever answered on this computer.
bool hasAnswered();
void noteAnswer();

/// Whether a request failed because the user doesn't have a model yet. If not, show the reason for the failure.
Task<bool> isMissing(AIServiceError::Kind failure);
/// Offers to open the settings. `words` are what the user said or typed, and have to be on the clipboard
/// already.
Task<> offer(QString words = {});
} // namespace FirstModel
