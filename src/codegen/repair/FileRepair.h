#pragma once

#include "codegen/GenerationRun.h"

/// Repairs one of the part's planned files as its stack's `repair` says. If there's no better text, the file stays as
/// it is, and the user isn't asked. Returns false if the stack has no repair for the file. On the last try, a file with
/// a `Decomposition` is written again from its pieces. Throws only errors that end the run.
Task<bool> repairFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                      std::shared_ptr<AIService> service, FileValidationResult failing, bool isLastTry = false);
