#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// Returns the entities in a model's reply to the request, plus everything that the project already stores and the
/// reply doesn't list as removed. When asked to change an app, models tend to reply with only the changes to its data.
QList<EntityDefinition> completeDataModel(const CodeGenerationRequest& request, const QString& reply);
