#pragma once

#include "ai/models/ModelChoices.h"
#include "codegen/request/CodeGenerationRequest.h"
#include "wizard/plans/ScreenDesignResult.h"

/// Asks one model, and no other, for the plans of an application. A reply that can't be read gives an empty list, and a
/// request that fails throws an Error.
namespace PlanRequests {
Task<QList<EntityDefinition>> parseEntities(CodeGenerationRequest request, ModelChoice model, std::stop_token stop);
Task<QList<EntityDefinition>> refineEntities(CodeGenerationRequest request, QList<EntityDefinition> current,
                                             QString feedback, ModelChoice model, std::stop_token stop);

/// For the request's approved entities. Never fails: the pattern that fits the description best stands in.
Task<ScreenDesignResult> parseScreens(CodeGenerationRequest request, ModelChoice model, std::stop_token stop);
Task<ScreenDesignResult> refineScreens(CodeGenerationRequest request, QList<ScreenDefinition> current, QString feedback,
                                       ModelChoice model, std::stop_token stop);
} // namespace PlanRequests
