#pragma once

#include "config/AIProvider.h"

#include <QJsonValue>

/// Where texts are read. Privacy goes by that: Ollama offers models that it passes on to its own cloud.
namespace OwnMachines {
/// Whether a text for this model stays on this machine, or on one that the user runs.
bool read(AIProvider provider, const QString& model);

/// Remembers what Ollama's list says of a model, which may have any name.
void note(const QJsonValue& listedModel);
} // namespace OwnMachines
