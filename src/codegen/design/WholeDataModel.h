#pragma once

#include "codegen/GenerationRun.h"

/// Returns the entities in a model's reply to the request. If people have already stored records, models tend
/// to answer with only the changes. So the model is asked once more about everything that its reply lacks, and
/// only what that answer lists as removed is dropped. Without an earlier data model, the result is what the
/// reply contains, if anything.
Task<QList<EntityDefinition>> wholeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                             CodeGenerationRequest request, QString reply);
