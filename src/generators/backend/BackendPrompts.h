#pragma once

#include "codegen/stack/Stack.h"

/// What the model is asked about a backend.
namespace BackendPrompts {
/// Empty for what it isn't asked.
QString planning(const ProjectDesign& design, Topic topic);

/// For a file that no template knows.
Ladder file(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part, const QString& toolVersion);
} // namespace BackendPrompts
