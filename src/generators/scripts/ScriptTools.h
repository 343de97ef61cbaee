#pragma once

#include "codegen/Stack.h"

/// The developer tools that check and compile scripts.
namespace ScriptTools {
/// The name of the tool that this machine lacks to check scripts of the language; empty when it has all.
Task<QString> missingTool(ScriptLanguage language, std::stop_token stop);

Task<BuildResult> check(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// Makes the compiled file beside the script; false without a compiler. Throws a CodeGenerationError with what the
/// compiler says.
Task<bool> compile(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// Tells the user that this tool must be installed for scripts to be checked.
QString notCheckedWarning(const QString& tool);
} // namespace ScriptTools
