#pragma once

#include <QJsonValue>

/// What the name of an Ollama model tells about it, in whatever letter case.
namespace OllamaModelKnowledge {
/// Small models get shorter prompts and smaller tasks.
bool isSmallModel(const QString& name);

/// How many tokens an answer may have.
int maxOutputTokens(const QString& name);

/// Whether it reasons before each answer, also when told not to.
bool alwaysReasons(const QString& name);

/// Whether a model in the server's list writes texts; some make nothing but vectors.
bool canWrite(const QJsonValue& listed);

/// Whether two names mean the same model: "llama3.2" is "llama3.2:latest".
bool areSame(const QString& name, const QString& other);
} // namespace OllamaModelKnowledge
