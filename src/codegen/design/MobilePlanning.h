#pragma once

#include "codegen/GenerationRun.h"

/// Settles the design's entities, screens, `modelDesign` and `architecture`, without a question to the user. Entities
/// that the request doesn't bring are read from the model's expansion of the requirements; when it names none, the
/// model is asked for the data model alone, and may answer in words. The screens fit the entities afterwards, and there
/// may be none.
Task<> planMobileApp(std::shared_ptr<GenerationRun> run, QString expansion);
