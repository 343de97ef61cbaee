#pragma once

#include "codegen/stack/Stack.h"

/// The project that React Native's own tool makes.
namespace ReactNativeProject {
/// A name that the tool takes, and that of the project's folder: "note taker" is Notetaker.
QString sanitizeAppName(const QString& appName);

/// Makes the project below this folder, with the source folders and our scripts; one that an earlier run made is used
/// again. Throws an Error when the tool fails, or when anything else has the project's name.
Task<Scaffold> initializeProject(QString folder, QString appName, std::stop_token stop);

/// The version that the project depends on; empty when it names none.
QString getReactNativeVersion(const QString& project);
} // namespace ReactNativeProject
