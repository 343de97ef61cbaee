#pragma once

#include "codegen/stack/Stack.h"

/// What Flutter's own tools do for a project.
namespace FlutterProject {
/// The first call of a fresh installation downloads the Dart SDK.
constexpr std::chrono::minutes toolLimit{5};

/// "Flutter 3.24.3"; nothing when the tool doesn't run. Throws an Error when it runs past the limit.
Task<std::optional<QString>> getFlutterVersion(std::chrono::seconds limit, std::stop_token stop);
/// "3.5.3"; empty when unknown.
Task<QString> getDartSDKVersion(std::stop_token stop);

/// Makes this folder a project. What it held before stays, and isn't among the scaffold's files. Throws an Error when
/// the tool fails.
Task<Scaffold> initializeFlutterProject(QString folder, QString appName, QString bundleOrg, std::stop_token stop);
/// Fetches what pubspec.yaml lists; false when that fails.
Task<bool> fetchPackages(QString folder, std::stop_token stop);

/// Runs the analyzer, of whose errors in the part's own files the first ten are kept.
Task<BuildResult> runBuildValidation(ProjectPart part, std::stop_token stop);
} // namespace FlutterProject
