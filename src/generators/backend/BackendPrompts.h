#pragma once

#include "codegen/stack/Stack.h"

/// The prompts for planning and writing a backend.
namespace BackendPrompts {
/// Empty if the model isn't asked about this topic.
QString planning(const ProjectDesign& design, Topic topic);

/// For a file without a template.
Ladder file(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part, const QString& toolVersion);
} // namespace BackendPrompts
