#pragma once

#include "ai/backends/ollama/OllamaContext.h"
#include "ai/prompts/PromptEnrichers.h"

#include <QJsonObject>

/// What `/api/generate` is asked with, also when another computer lends its Ollama: a borrowed model then reads and
/// writes as much as one's own. How the answer travels, and how long the model stays loaded, is the caller's to add.
///
/// The prompt is the finished one of the request. The server is any name under which it is known again.
QJsonObject ollamaQuestion(const PromptRequest& request, const QString& prompt, const QString& server,
                           const OllamaContext::ModelFacts& facts);
