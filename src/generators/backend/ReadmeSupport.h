#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/FileSource.h"
#include "codegen/ProjectPart.h"

namespace ReadmeSupport {
/// How a frontend is called, started and reached.
QJsonObject getWebConfig(WebFramework framework);
/// The README of a project with a backend: from a template when its entities are known, else the model's.
FileSource source(const ProjectDesign& design, const ProjectPart& backend);
} // namespace ReadmeSupport
