#pragma once

#include "codegen/GenerationRun.h"

/// Settles the design's entities, `modelDesign` and `architecture`. Entities that the request doesn't bring are read
/// from the model's expansion of the requirements and put to the user; when it names none, the model is asked for the
/// data model alone. What can't be read there either stays in words, and the design has no entities.
Task<> planBackend(std::shared_ptr<GenerationRun> run, QString expansion);
