#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"

/// The providers as an editor's extension sees them.
namespace EditorProviders {
QString identifier(AIProvider provider);
std::optional<AIProvider> withIdentifier(const QString& identifier);

/// The model that this provider would ask.
QString modelName(AIProvider provider);

/// Those that can be used now, and another machine even while none is paired, as far as the organisation allows them.
Task<QList<AIProvider>> configured();
} // namespace EditorProviders
