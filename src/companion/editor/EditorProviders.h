#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// The providers, as an editor extension sees them.
namespace EditorProviders {
QString identifier(AIProvider provider);
std::optional<AIProvider> withIdentifier(const QString& identifier);

/// The model that this provider would use.
QString modelName(AIProvider provider);

/// The providers that can be used now, plus `quorinRemote`, even if no computer is paired. Leaves out providers that
/// the organization doesn't allow.
Task<QList<AIProvider>> configured();
} // namespace EditorProviders
