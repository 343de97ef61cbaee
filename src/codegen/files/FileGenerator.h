#pragma once

#include "codegen/GenerationRun.h"

struct GeneratedFile
{
    enum class Origin { fixedText, model, placeholder };

    QString text;
    Origin origin = Origin::model;
};

/// Gets the text of a planned file from the source that its stack names. The model's text is cleaned, completed, and
/// checked. Nothing is written yet. A CodeGenerationError of the kind `invalidResponse` means that the run continues
/// without this file. Any other error ends the run.
Task<GeneratedFile> generateSingleFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part,
                                       PlannedFile file);
