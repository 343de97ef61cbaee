#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// A model that answers when its provider is chosen. Only Ollama's are told apart by name.
struct ModelChoice
{
    AIProvider provider;
    QString ollamaModel = {};

    bool operator==(const ModelChoice& other) const;
};

/// The entries of every model picker.
namespace ModelChoices {
/// The providers with a key, and those that need none, as far as the organisation allows them.
Task<QList<AIProvider>> providers();

/// With an entry for each installed Ollama model; only for the chosen one while the server doesn't answer.
Task<QList<ModelChoice>> all();

/// What the settings say.
ModelChoice current();
/// Who gets the next request, which may be a stand-in for the chosen one; nothing while no model can be used.
std::optional<ModelChoice> answering();
/// From now on this one answers every request; a change is announced once.
void choose(const ModelChoice& choice);
} // namespace ModelChoices
