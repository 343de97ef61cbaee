#pragma once

#include "ai/AIService.h"
#include "ai/models/ModelChoices.h"

/// This model and no other. Throws an Error that names the provider when it can't be used.
Task<std::shared_ptr<AIService>> serviceFor(ModelChoice model);
