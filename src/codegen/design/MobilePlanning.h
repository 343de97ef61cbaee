#pragma once

#include "codegen/GenerationRun.h"

/// Fills in the design's entities, screens, `modelDesign`, and `architecture` without asking the user. If the request
/// has no entities, they're read from the model's expansion of the requirements. If the expansion names none, the model
/// is asked for the data model alone, and may answer in prose. The screens are fitted to the entities.
Task<> planMobileApp(std::shared_ptr<GenerationRun> run, QString expansion);
