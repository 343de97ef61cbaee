#pragma once

#include "codegen/files/FileGenerator.h"

/// The README of the whole project. It lies in the output folder, also where the parts lie in folders below it.
inline PlannedFile projectReadme()
{
    return {QStringLiteral("README.md"), FileRole::readme};
}

/// Its text, from the source that the part's stack names. Errors are those of `generateSingleFile`, but the user isn't
/// asked about a README.
Task<GeneratedFile> generateReadme(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part);
