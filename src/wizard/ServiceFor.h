#pragma once

#include "ai/AIService.h"
#include "ai/models/ModelChoices.h"

/// Creates the service for exactly this model. If the model can't be used, throws an Error that names the provider.
Task<std::shared_ptr<AIService>> serviceFor(ModelChoice model);
