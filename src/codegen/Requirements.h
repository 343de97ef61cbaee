#pragma once

#include "codegen/GenerationRun.h"

/// Turns the user's short description into the design's detailed requirements, which all later prompts read: with
/// the model's help, or from the entities that the user has approved.
Task<> expandRequirements(std::shared_ptr<GenerationRun> run);
