#pragma once

#include "codegen/design/ProjectDesign.h"

/// The prompts for scripts. They're in files named after the language.
namespace ScriptPrompts {
/// Asks for the detailed requirements behind the user's short description.
QString requirements(const ProjectDesign& design);
QString script(const ProjectDesign& design);
/// A short prompt for the script, for a model that the long one confused.
QString completion(const ProjectDesign& design);
/// Asks for a README about the script as it was written, which may differ from the plan.
QString readme(const ProjectDesign& design, const QString& code);
/// Asks for the script with these errors fixed. Empty if the general prompt is good enough.
QString repair(const ProjectDesign& design, const QString& text, const QString& errors);
} // namespace ScriptPrompts
