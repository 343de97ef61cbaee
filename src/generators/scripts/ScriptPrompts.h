#pragma once

#include "codegen/CodeGenerationRequest.h"

/// What a model is told about a script. The texts are files named after their language.
namespace ScriptPrompts {
/// Asks for detailed requirements behind what the user only hinted at.
QString requirements(const CodeGenerationRequest& request);
QString script(const CodeGenerationRequest& request);
/// The same in a few lines, for a model that the long prompt confused.
QString completion(const CodeGenerationRequest& request);
QString readme(const CodeGenerationRequest& request);
/// Asks for the script without these errors. Empty where the general prompt serves as well.
QString repair(const CodeGenerationRequest& request, const QString& text, const QString& errors);
} // namespace ScriptPrompts
