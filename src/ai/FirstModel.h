#pragma once

#include "ai/AIServiceError.h"
#include "base/Task.h"

/// Helps users who don't have a language model yet. If they've never heard of Ollama, "Ollama isn't running" doesn't
/// explain anything.
namespace FirstModel {
/// Whether any model has ever answered on this computer, or the user has entered another computer's address.
bool isChosen();
void noteAnswer();

/// If a request failed because the user doesn't have a model yet, offers to open the settings. Otherwise, returns
/// false, and the caller has to show why the request failed. `text` is what the user said or typed, and has to be on
/// the clipboard already.
Task<bool> offerIfMissing(std::optional<AIServiceError::Kind> failure, QString text = {}, std::stop_token stop = {});
} // namespace FirstModel
