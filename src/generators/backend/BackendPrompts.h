#pragma once

#include "codegen/stack/Stack.h"

/// The prompts for planning and writing a backend.
namespace BackendPrompts {
/// The prompt for this topic. Empty if the model isn't asked.
QString planning(const ProjectDesign& design, Topic topic);

/// The prompts for a file without a template.
Ladder file(const ProjectDesign& design, const PlannedFile& file, const ProjectPart& part, const QString& toolVersion);
} // namespace BackendPrompts
