#pragma once

#include "codegen/GenerationRun.h"

/// Turns the user's short description into the design's detailed requirements, which all later prompts read: with
/// the model's help, or from the entities that the user has approved. Returns the model's reply alone, if it gave one.
Task<QString> expandRequirements(std::shared_ptr<GenerationRun> run);
