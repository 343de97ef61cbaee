#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// The files of a script, all named after its application.
namespace ScriptFiles {
/// "disk_report.py" for an application named "Disk Report", but "email_script.py" for "Email".
QString source(const CodeGenerationRequest& request);
/// What the source is compiled to: "disk_report". Empty for a language that isn't compiled.
QString compiled(const CodeGenerationRequest& request);

/// The language of files with this extension, which may have its dot and any letter case; nothing for all others.
std::optional<ScriptLanguage> getLanguage(const QString& extension);
} // namespace ScriptFiles
