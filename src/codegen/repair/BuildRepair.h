#pragma once

#include "codegen/GenerationRun.h"

/// Installs what a written part depends on, checks it with its stack's tool and, if the stack wants that, has its
/// errors repaired. Sets the part's outcome, and changes none but its own files. Throws a CodeGenerationError of the
/// kind `stopped` when the user ends the run.
Task<> validateAndFix(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
