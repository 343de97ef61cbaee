#pragma once

#include "codegen/GenerationRun.h"

/// So many errors of a file go into a prompt or the log. A tool may find thousands, and most follow from the first.
constexpr qsizetype errorsPerFile = 50;

/// One build of a part, whose outcome it becomes. What a build says when it failed without a recognised error line is
/// the error.
Task<BuildResult> checkProject(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);

/// Checks a part with its stack's tool and repairs the files that it rejects, up to five times, unless that makes it
/// worse. It builds again only after a file has changed. The best version stays; returns the files that were rejected
/// in it.
Task<QList<FileValidationResult>> validateWithRetries(std::shared_ptr<GenerationRun> run,
                                                      std::shared_ptr<ProjectPart> part,
                                                      std::shared_ptr<AIService> service);
