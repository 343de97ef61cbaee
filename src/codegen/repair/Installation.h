#pragma once

#include "codegen/GenerationRun.h"

/// Installs what a written part depends on. When that fails, the model gets one try at the manifest, which is kept only
/// if it installs; a failure that stays is left to the check to explain. False when the part can't be checked on this
/// machine after all.
Task<bool> installDependencies(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
