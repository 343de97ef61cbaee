#pragma once

#include "ai/models/ModelChoices.h"
#include "codegen/request/CodeGenerationRequest.h"
#include "wizard/plans/ScreenDesignResult.h"

/// Asks a model for an app's plans, and never falls back on another one. Returns an empty list if the reply can't be
/// read, and throws an Error if the request fails.
namespace PlanRequests {
Task<QList<EntityDefinition>> parseEntities(CodeGenerationRequest request, ModelChoice model, std::stop_token stop);
Task<QList<EntityDefinition>> refineEntities(CodeGenerationRequest request, QList<EntityDefinition> currentEntities,
                                             QString feedback, ModelChoice model, std::stop_token stop);

/// Designs screens for the request's approved entities. Never fails: if need be, it uses the built-in pattern that fits
/// the description best.
Task<ScreenDesignResult> parseScreens(CodeGenerationRequest request, ModelChoice model, std::stop_token stop);
Task<ScreenDesignResult> refineScreens(CodeGenerationRequest request, QList<ScreenDefinition> currentScreens,
                                       QString feedback, ModelChoice model, std::stop_token stop);
} // namespace PlanRequests
