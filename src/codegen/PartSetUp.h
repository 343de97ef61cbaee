#pragma once

#include "codegen/GenerationRun.h"

// Setting up a part means finding its tools, creating its folder, and letting the stack's own tool fill it. A
// CodeGenerationError of the kind `missingPrerequisite` means that this computer lacks a tool.

/// Also creates the output folder. Call this before planning, so that no model time is wasted if a tool is missing.
Task<> setUpFirstPart(std::shared_ptr<GenerationRun> run);
/// Call this right before generating the part, so that a part that's left out leaves no trace.
Task<> setUpLaterPart(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);
