#pragma once

#include "codegen/repair/BuildResult.h"
#include "generators/mobile/kotlin/AndroidTools.h"

/// Checks an Android project with its own Gradle wrapper.
namespace GradleBuild {
/// Makes the project's `gradlew` executable for everybody. Returns false if that fails.
bool makeWrapperExecutable(const QString& folder);
/// Compiles the sources. The exit status decides the outcome.
Task<BuildResult> runBuildValidation(QString folder, AndroidTools tools, std::chrono::seconds limit,
                                     std::stop_token stop);
} // namespace GradleBuild
