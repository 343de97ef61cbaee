#pragma once

#include "codegen/design/ProjectDesign.h"

/// What a model is told about a script. The texts are files named after their language.
namespace ScriptPrompts {
/// Asks for detailed requirements behind what the user only hinted at.
QString requirements(const ProjectDesign& design);
QString script(const ProjectDesign& design);
/// Asks for the script in a few lines, for a model that the long prompt confused.
QString completion(const ProjectDesign& design);
/// Describes the script that was written, which may have left the plan.
QString readme(const ProjectDesign& design, const QString& code);
/// Asks for the script without these errors. Empty where the general prompt serves as well.
QString repair(const ProjectDesign& design, const QString& text, const QString& errors);
} // namespace ScriptPrompts
