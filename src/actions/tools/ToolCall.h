#pragma once

#include "actions/ActionRequest.h"

namespace ToolCall {
/// The parameters of a proposed tool call, from the whole proposal. A tool that stands as the action, a name with the
/// prefix of the list and arguments that stand beside the names are taken for what they can only mean.
ActionParameters parametersIn(const QJsonObject& proposal);
} // namespace ToolCall
