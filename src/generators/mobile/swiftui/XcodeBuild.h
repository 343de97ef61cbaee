#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"

/// What Apple's tools do for a project, on a machine that has them.
namespace XcodeBuild {
/// "Xcode 16.2"; empty when there is none.
Task<QString> getXcodeVersion(std::stop_token stop);
/// "Swift 6.1"; empty when unknown.
Task<QString> getSwiftVersion(std::stop_token stop);

/// Builds the project of this name for the simulator, unsigned. Of its errors the first ten are kept.
Task<BuildResult> runBuildValidation(QString folder, QString name, std::chrono::seconds limit, std::stop_token stop);
} // namespace XcodeBuild
