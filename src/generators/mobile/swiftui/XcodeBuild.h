#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"

/// Runs Apple's tools for a project, on a computer that has them.
namespace XcodeBuild {
/// "Xcode 16.2", or empty if there's none.
Task<QString> getXcodeVersion(std::stop_token stop);
/// "Swift 6.1", or empty if unknown.
Task<QString> getSwiftVersion(std::stop_token stop);

/// Builds the project with this name for the simulator, without signing it. Keeps the first ten errors.
Task<BuildResult> runBuildValidation(QString folder, QString name, std::chrono::seconds limit, std::stop_token stop);
} // namespace XcodeBuild
