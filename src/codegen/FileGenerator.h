#pragma once

#include "codegen/GenerationRun.h"

/// The text of one planned file: asked for, cleaned, checked and completed. Writes nothing. A CodeGenerationError of
/// the kind `invalidResponse` means that the run goes on without this file; every other error ends it.
Task<QString> generateSingleFile(std::shared_ptr<GenerationRun> run, ProjectPart part, QString path);

/// The text of the project's README, which says of these files what they do.
Task<QString> generateReadme(std::shared_ptr<GenerationRun> run, ProjectPart part);
