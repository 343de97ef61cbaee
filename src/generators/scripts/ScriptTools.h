#pragma once

#include "codegen/stack/Stack.h"

/// The developer tools that check and compile scripts.
namespace ScriptTools {
/// The name of the tool that this machine lacks to check scripts of the language; empty when it has all.
Task<QString> missingTool(ScriptLanguage language, std::stop_token stop);

/// Behind its source, they link a program with the libraries whose headers it includes.
QStringList linkerOptions(const QString& code);

/// Runs nothing of the script. One that the tool would run in part counts as not checked, and so does one that needs a
/// package which isn't installed: no model could mend it.
Task<BuildResult> check(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// The name of the file that a tool's error line is about; empty when it names none.
QString fileOfError(const QString& line, ScriptLanguage language);

/// Makes the compiled file beside the script; false without a compiler or a package that the script needs. Throws a
/// CodeGenerationError with what the compiler says.
Task<bool> compile(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// Tells the user that this tool must be installed for scripts to be checked.
QString notCheckedWarning(const QString& tool);
} // namespace ScriptTools
