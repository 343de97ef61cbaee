#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// The files of a script, all named after its app.
namespace ScriptFiles {
/// "disk_report.py" for an app called "Disk Report", but "email_script.py" for "Email".
QString source(const CodeGenerationRequest& request);
/// The name of the compiled program: "disk_report". Empty if the language isn't compiled.
QString compiled(const CodeGenerationRequest& request);

/// The language of files with this extension, if any. The dot is optional, and letter case doesn't matter.
std::optional<ScriptLanguage> getLanguage(const QString& extension);
} // namespace ScriptFiles
