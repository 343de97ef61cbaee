#pragma once

#include "base/Task.h"

#include <QString>

/// Ollama loads a model with a context window (`num_ctx`), which prompt and answer share. It silently truncates a
/// prompt that doesn't fit, and its default window is small.
namespace OllamaContext {
/// The length to ask for: room for that many tokens, unless the model can't have so much.
///
/// Another length makes Ollama load the model anew, so a model keeps the greatest it has been given.
Task<int> length(QString baseURL, QString model, qsizetype tokens, std::chrono::milliseconds limit,
                 std::stop_token stop);

/// For a model that is no longer loaded.
void forgetLength(const QString& baseURL, const QString& model);
} // namespace OllamaContext
