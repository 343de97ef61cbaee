#pragma once

#include "codegen/GenerationRun.h"

/// Gives one of the part's planned files the new text that its stack's `repair` leads to. The file stays as it is when
/// none comes; the user isn't asked. False when the stack has no repair for it. In the last try, a file that has
/// pieces is written anew from them. Throws only what ends the run.
Task<bool> repairFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                      std::shared_ptr<AIService> service, FileValidationResult failing, bool isLastTry = false);
