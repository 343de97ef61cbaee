#pragma once

#include "codegen/GenerationRun.h"

/// An edited file that this run kept may depend on edits in a file that the run replaced. If the kept file no longer
/// compiles, replaces it, too, and saves the edited version under another name.
Task<> replaceBrokenEdits(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
