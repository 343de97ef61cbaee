#pragma once

#include "codegen/GenerationRun.h"

/// Writes the planned files one after the other. One that the model can't give counts as failed.
Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run);
Task<> writeReadme(std::shared_ptr<GenerationRun> run);
