#pragma once

#include "codegen/CodeGenerationRequest.h"

/// The files of a script, all named after its application.
namespace ScriptFiles {
/// "disk_report.py" for an application named "Disk Report".
QString source(const CodeGenerationRequest& request);
/// What the source is compiled to: "disk_report". Empty for a language that isn't compiled.
QString compiled(const CodeGenerationRequest& request);

/// Takes the path of a source.
ScriptLanguage languageOf(const QString& path);
} // namespace ScriptFiles
