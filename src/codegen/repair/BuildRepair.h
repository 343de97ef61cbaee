#pragma once

#include "codegen/GenerationRun.h"

/// Installs what a written part depends on, and checks it with its stack's tool. Repairs errors if the stack's
/// `repairsErrors` is set. Sets the part's outcome, and changes only the part's own files. Throws a CodeGenerationError
/// of the kind `stopped` if the user ends the run.
Task<> validateAndFix(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
