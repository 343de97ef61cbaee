#pragma once

#include "codegen/GenerationRun.h"

// A part is set up when its tools have been looked for and its folder stands, with what the stack's own tool puts
// there. A CodeGenerationError of the kind `missingPrerequisite` says that it can't be made on this machine.

/// Makes the output folder, too. It comes before the planning, so that no model works for a project that can't be made.
Task<> setUpFirstPart(std::shared_ptr<GenerationRun> run);
/// Comes at the part's turn, so that one which is left out leaves no trace.
Task<> setUpLaterPart(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
