#pragma once

#include "base/process/Process.h"
#include "codegen/repair/BuildResult.h"

/// What go, javac, Maven and Gradle say of a project.
namespace CompilerErrors {
/// The lines that name a file, each once, with that file's path inside the folder.
QList<BuildError> parseBuildErrors(const QString& output, const QString& folder);

/// A tool that couldn't reach its registry has checked nothing.
BuildResult resultOf(const ProcessResult& tool, const QString& folder);
} // namespace CompilerErrors
