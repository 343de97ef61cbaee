#pragma once

#include "codegen/GenerationRun.h"

/// Returns the entities in a model's reply to the request. When asked to change an existing app, models tend to reply
/// with only the changes to its data. So the model is asked once more about everything missing from the reply, and only
/// what the second reply lists as removed is dropped. Without an earlier data model, returns what the first reply
/// contains, if anything.
Task<QList<EntityDefinition>> completeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                                CodeGenerationRequest request, QString reply);
