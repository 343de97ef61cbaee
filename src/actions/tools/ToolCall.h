#pragma once

#include "actions/ActionRequest.h"

namespace ToolCall {
/// Whether a model used the name of a server in place of the provider: "notes" or "mcp/notes".
bool isServer(const QString& provider);
/// Finds the parameters of a tool call in a model's proposal. Corrects mistakes if the meaning is clear: the tool's
/// name used as the action, a name with the prefix from the list, or arguments next to the names.
ActionParameters parametersIn(const QJsonObject& proposal);
} // namespace ToolCall
