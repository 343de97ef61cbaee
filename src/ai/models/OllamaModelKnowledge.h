#pragma once

#include <QJsonValue>

/// What an Ollama model's name says about it. Ignores case.
namespace OllamaModelKnowledge {
/// Small models get shorter prompts and smaller tasks.
bool isSmallModel(const QString& name);

/// The maximum number of tokens in an answer.
int maxOutputTokens(const QString& name);

/// Whether the model reasons before each answer, even if it's told not to.
bool alwaysReasons(const QString& name);

/// Whether a model in the server's list can write text. Some only create vectors.
bool canWrite(const QJsonValue& model);

/// Whether two names refer to the same model: "llama3.2" is "llama3.2:latest".
bool areSame(const QString& name, const QString& other);
} // namespace OllamaModelKnowledge
