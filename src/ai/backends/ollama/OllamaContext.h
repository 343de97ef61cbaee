#pragma once

#include "base/Task.h"

#include <optional>
#include <QString>

/// Ollama loads a model with a context window (`num_ctx`), which the prompt and the answer share. The default window is
/// small, and Ollama silently truncates prompts that don't fit.
namespace OllamaContext {
struct ModelFacts
{
    std::optional<int> maxContextLength; ///< the longest context that the model supports
    bool canReason = false;
    bool canEmbed = false;
};
/// Asks the server once for each model. Returns default values if the server doesn't provide these facts, as some
/// Ollama-compatible ones don't.
Task<ModelFacts> facts(QString baseURL, QString model, std::chrono::milliseconds limit, std::stop_token stop);

/// The context length to ask for: enough for that many tokens, or the most that the model supports.
///
/// If the length changes, Ollama loads the model again. So a loaded model keeps its length if that's enough. Otherwise,
/// the length is a multiple of `step`. The usual one is enough for nearly all requests.
int length(const QString& baseURL, const QString& model, const ModelFacts& facts, qsizetype tokens, int step = 8192,
           std::chrono::milliseconds keepAlive = 5min);

/// Call this while the model is writing, because `keepAlive` only begins when the model has finished.
void keepLength(const QString& baseURL, const QString& model, std::chrono::milliseconds keepAlive = 5min);

/// Whether the model is probably loaded because Quorin has used it.
bool hasLoaded(const QString& baseURL, const QString& model);

/// Call this when the model couldn't be loaded with this length.
void forgetLength(const QString& baseURL, const QString& model);
} // namespace OllamaContext
