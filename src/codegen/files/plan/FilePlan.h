#pragma once

#include "codegen/GenerationRun.h"

/// Which files a run writes. The README counts as a file of the first part.
namespace FilePlan {
/// Plans the files of every part, with the model's help if the stack has a prompt for that. Then shows the user
/// the plan of the first part.
Task<> make(std::shared_ptr<GenerationRun> run);
/// Shows the user the plan of a later part.
void show(const GenerationRun& run, const ProjectPart& part);

int fileCount(const GenerationRun& run);
int fileCount(const GenerationRun& run, const ProjectPart& part);
/// The files of all parts before this one.
int fileCountBefore(const GenerationRun& run, const ProjectPart& part);
} // namespace FilePlan
