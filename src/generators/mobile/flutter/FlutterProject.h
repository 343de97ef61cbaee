#pragma once

#include "codegen/stack/Stack.h"

/// Runs Flutter's own tools for a project.
namespace FlutterProject {
/// The first call after a fresh installation downloads the Dart SDK.
constexpr std::chrono::minutes toolLimit{5};

/// "Flutter 3.24.3". Empty if the tool doesn't run. Throws an Error if it hits the limit.
Task<std::optional<QString>> getFlutterVersion(std::chrono::seconds limit, std::stop_token stop);
/// "3.5.3", or empty if unknown.
Task<QString> getDartSDKVersion(std::stop_token stop);

/// Turns this folder into a project. Existing files stay, and don't count as part of the scaffold. Throws an
/// Error if the tool fails.
Task<Scaffold> initializeFlutterProject(QString folder, QString appName, QString bundleOrg, std::stop_token stop);
/// Fetches the packages in pubspec.yaml. Returns false if that fails.
Task<bool> fetchPackages(QString folder, std::stop_token stop);

/// Runs the analyzer, and keeps its first ten errors in the part's own files.
Task<BuildResult> runBuildValidation(ProjectPart part, std::stop_token stop);
} // namespace FlutterProject
