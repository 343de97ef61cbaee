#pragma once

#include "ai/backends/ollama/OllamaContext.h"
#include "ai/prompts/PromptEnrichers.h"

#include <QJsonObject>

/// The body of a request to `/api/generate`. It's also used for another computer's Ollama, so that a borrowed model
/// gets prompts and answers of the same length as a local one. The caller adds whether the answer is streamed, and how
/// long the model stays loaded.
///
/// `prompt` is the finished prompt of the request. `server` can be any name, as long as it's always the same for this
/// server.
QJsonObject ollamaQuestion(const PromptRequest& request, const QString& prompt, const QString& server,
                           const OllamaContext::ModelFacts& facts);
