#pragma once

#include "codegen/files/FileGenerator.h"

/// The README of the whole project. It's always in the output folder, even if the parts have folders of their own.
inline PlannedFile projectReadme()
{
    return {QStringLiteral("README.md"), FileRole::readme};
}

/// The text of the README, from the source that the part's stack names. Throws the same errors as `generateSingleFile`,
/// but never asks the user.
Task<GeneratedFile> generateReadme(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part);
