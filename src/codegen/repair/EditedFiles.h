#pragma once

#include "codegen/GenerationRun.h"

/// An edited file that stays may depend on edits in another one, which this run has replaced. If it no longer compiles,
/// it's replaced, too. The edited version is kept under another name.
Task<> replaceBrokenEdits(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
