#pragma once

#include "codegen/GenerationRun.h"

/// Which files a run writes. The README counts as a file of the first part.
namespace FilePlan {
/// Gives every part its plan, with the model's help where its stack has a prompt for that, and tells the user the first
/// one.
Task<> make(std::shared_ptr<GenerationRun> run);
/// Tells the user the plan of a later part.
void tell(const GenerationRun& run, const ProjectPart& part);

int count(const GenerationRun& run);
int count(const GenerationRun& run, const ProjectPart& part);
/// Of the parts that are made before this one.
int countBefore(const GenerationRun& run, const ProjectPart& part);
} // namespace FilePlan
