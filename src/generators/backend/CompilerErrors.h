#pragma once

#include "base/process/Process.h"
#include "codegen/repair/BuildResult.h"

/// Reads the output of go, javac, Maven, and Gradle.
namespace CompilerErrors {
/// The lines that name a file, without duplicates. The file's path is relative to the folder.
QList<BuildError> parseBuildErrors(const QString& output, const QString& folder);

/// The outcome is `notChecked` if the tool couldn't reach its registry or took too long.
BuildResult resultOf(const ProcessResult& tool, const QString& folder);
} // namespace CompilerErrors
