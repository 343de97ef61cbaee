#pragma once

#include "codegen/GenerationRun.h"

/// Installs what a written part depends on. If that fails, the model gets one try at the manifest, which is kept only
/// if it installs. If the installation still fails, the check will explain why. Returns false if this computer can't
/// check the part after all.
Task<bool> installDependencies(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
