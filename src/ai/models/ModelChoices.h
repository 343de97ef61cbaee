#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// A provider and, for Ollama, one of its models. Other providers aren't split up by model.
struct ModelChoice
{
    AIProvider provider;
    QString ollamaModel = {};

    bool operator==(const ModelChoice& other) const;
};

/// The entries of every model picker.
namespace ModelChoices {
/// The providers that have a key or don't need one, if the organization allows them.
Task<QList<AIProvider>> providers();

/// Has an entry for each installed Ollama model. If the server doesn't answer, only the chosen one is listed.
Task<QList<ModelChoice>> all();

/// The model that is chosen in the settings.
ModelChoice current();
/// The model that gets the next request, which may be a fallback. Empty if no model can be used.
std::optional<ModelChoice> answering();
/// Makes this model answer all requests from now on. Announces the change once.
void choose(const ModelChoice& choice);
} // namespace ModelChoices
