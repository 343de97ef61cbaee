#pragma once

#include "codegen/GenerationRun.h"

/// Fills in the design's entities, `modelDesign`, and `architecture`. If the request has no entities, they're read from
/// the model's expansion of the requirements, and the user approves them. If the expansion names none, the model is
/// asked for the data model alone. If that can't be read either, `modelDesign` keeps the model's words, and the design
/// has no entities.
Task<> planBackend(std::shared_ptr<GenerationRun> run, QString expansion);
