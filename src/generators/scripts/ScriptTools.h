#pragma once

#include "codegen/stack/Stack.h"

/// The developer tools that check and compile scripts.
namespace ScriptTools {
/// The tool that this computer lacks for checking scripts in this language. Empty if it has everything.
Task<QString> missingTool(ScriptLanguage language, std::stop_token stop);

/// Links the libraries whose headers the program includes. These options have to come after the source.
QStringList linkerOptions(const QString& code);

/// Checks the script without running it. If the tool would run a part of it, the script counts as not checked. The same
/// goes for a script that needs a missing package, because no model could fix that.
Task<BuildResult> check(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// The name of the file that a tool's error line is about. Empty if it doesn't name one.
QString fileOfError(const QString& line, ScriptLanguage language);

/// Creates the compiled file next to the script. Returns false if the compiler or a package that the script needs is
/// missing. Throws a CodeGenerationError with the compiler's message.
Task<bool> compile(QString folder, CodeGenerationRequest request, std::stop_token stop);

/// Tells the user that scripts can't be checked without this tool.
QString uncheckedWarning(const QString& tool);
} // namespace ScriptTools
