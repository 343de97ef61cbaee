#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/FileSource.h"
#include "codegen/ProjectPart.h"

namespace ReadmeSupport {
/// The README of a project with a backend: from a template when its entities are known, else the model's.
FileSource source(const ProjectDesign& design, const ProjectPart& backend);
} // namespace ReadmeSupport
