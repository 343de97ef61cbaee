#pragma once

#include "codegen/GenerationRun.h"

/// Renames what this run would otherwise replace, unless the folder is the run's own.
void keepWhatStandsThere(const GenerationRun& run, const QString& fullPath);

/// Writes the planned files one after the other. One that the model can't give counts as failed.
Task<> writePlannedFiles(std::shared_ptr<GenerationRun> run);
Task<> writeReadme(std::shared_ptr<GenerationRun> run);
