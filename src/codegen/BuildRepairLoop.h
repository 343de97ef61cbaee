#pragma once

#include "codegen/GenerationRun.h"

/// One build of the project. What it says when it failed without a recognised error line is the error.
Task<BuildResult> checkProject(std::shared_ptr<GenerationRun> run, ProjectPart part);

/// Checks a part with its stack's tool and has the model repair the files that it rejects, up to five times, unless
/// that makes it worse. Records in the run's statistics whether the last check passed, and returns the files that it
/// rejected.
Task<QList<FileValidationResult>> validateWithRetries(std::shared_ptr<GenerationRun> run, ProjectPart part,
                                                      std::shared_ptr<AIService> service);
