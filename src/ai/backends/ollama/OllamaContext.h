#pragma once

#include "base/Task.h"

#include <optional>
#include <QString>

/// Ollama loads a model with a context window (`num_ctx`), which prompt and answer share. It silently truncates a
/// prompt that doesn't fit, and its default window is small.
namespace OllamaContext {
struct ModelFacts
{
    std::optional<int> greatestLength; ///< that the model was made for
    bool canReason = false;
    bool givesVectors = false;
};
/// Looked up once. Some Ollama-compatible servers tell nothing.
Task<ModelFacts> facts(QString baseURL, QString model, std::chrono::milliseconds limit, std::stop_token stop);

/// The length to ask for: room for that many tokens, unless the model can't have so much.
///
/// Another length makes Ollama load the model anew, so a model keeps the greatest it has been given for as long as
/// Ollama keeps it loaded.
int length(const QString& baseURL, const QString& model, const ModelFacts& facts, qsizetype tokens,
           std::chrono::milliseconds keepAlive = 5min);

/// While the model writes: the time that it stays loaded begins with its last word.
void keepLength(const QString& baseURL, const QString& model, std::chrono::milliseconds keepAlive = 5min);

/// For a model that is no longer loaded.
void forgetLength(const QString& baseURL, const QString& model);
} // namespace OllamaContext
