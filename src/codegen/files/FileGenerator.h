#pragma once

#include "codegen/GenerationRun.h"

struct GeneratedFile
{
    enum class Origin { fixedText, model, placeholder };

    QString text;
    Origin origin = Origin::model;
    QString usual = {}; ///< as in a FixedText
};

/// The text of one planned file, from the source that its stack names; a model's is cleaned, completed and checked.
/// Writes nothing. A CodeGenerationError of the kind `invalidResponse` means that the run goes on without this file;
/// every other error ends it.
Task<GeneratedFile> generateSingleFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part,
                                       PlannedFile file);
