#pragma once

#include "codegen/GenerationRun.h"

/// Installs what a finished part depends on, checks it with its stack's tool and has its errors repaired. Records in
/// the run's statistics what came of it: `buildValidated`, `errorsFixed`. Changes no file but those in `writtenFiles`.
/// Throws a CodeGenerationError of the kind `stopped` when the user ends the run.
Task<> validateAndFix(std::shared_ptr<GenerationRun> run, ProjectPart part);
