#pragma once

#include "codegen/GenerationRun.h"

/// Expands the user's short description into the detailed requirements that all later prompts read, with the model's
/// help or from the entities that the user has approved. Returns only the model's reply, if there was one.
Task<QString> expandRequirements(std::shared_ptr<GenerationRun> run);
