#pragma once

#include "codegen/GenerationRun.h"

/// The entities in a reply to the request. When people have stored records already, models answer with the difference:
/// whatever of the earlier data model the reply lacks is named to the model in one more question, and only what that
/// answer says should go does. Without an earlier model it is what the reply holds, and may be empty.
Task<QList<EntityDefinition>> wholeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                             CodeGenerationRequest request, QString reply);
