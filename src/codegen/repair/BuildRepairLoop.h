#pragma once

#include "codegen/GenerationRun.h"

/// How many errors of a file go into a prompt or the log. A tool may find thousands, but most are caused by the first.
constexpr qsizetype errorsPerFile = 50;

/// Builds a part, unless nothing has changed since its last build, and records its outcome. If a build fails without an
/// error line that we recognize, its output becomes the error.
Task<BuildResult> checkProject(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part);

/// Checks a part with its stack's tool and repairs the files that it rejects, up to five times, unless that makes
/// things worse. Builds again only after a file has changed. Keeps the best version, and returns the files that fail in
/// that version.
Task<QList<FileValidationResult>> validateWithRetries(std::shared_ptr<GenerationRun> run,
                                                      std::shared_ptr<ProjectPart> part,
                                                      std::shared_ptr<AIService> service);
