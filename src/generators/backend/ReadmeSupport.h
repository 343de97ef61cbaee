#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/FileSource.h"
#include "codegen/ProjectPart.h"

namespace ReadmeSupport {
/// A frontend's name, and how to start and reach it.
QJsonObject getWebConfig(const CodeGenerationRequest& request);
/// The README of a project with a backend, from a template if the entities are known, otherwise from the model.
FileSource source(const ProjectDesign& design, const ProjectPart& backend);
} // namespace ReadmeSupport
