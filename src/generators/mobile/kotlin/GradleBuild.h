#pragma once

#include "codegen/repair/BuildResult.h"
#include "generators/mobile/kotlin/AndroidTools.h"

/// The check of an Android project by its own wrapper.
namespace GradleBuild {
/// Lets everybody run the project's `gradlew`; false when that fails.
bool makeWrapperExecutable(const QString& folder);
/// Compiles the sources. The exit status decides.
Task<BuildResult> runBuildValidation(QString folder, AndroidTools tools, std::chrono::seconds limit,
                                     std::stop_token stop);
} // namespace GradleBuild
