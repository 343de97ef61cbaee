#pragma once

#include "codegen/stack/Stack.h"

/// The project that React Native's own tool creates.
namespace ReactNativeProject {
/// A name that the tool accepts, also for the project's folder: "note taker" becomes Notetaker.
QString sanitizeAppName(const QString& appName);

/// Creates the project below this folder, for this version of Node.js, and adds the source folders and our scripts.
/// Reuses the project if an earlier run has created it. Without a bundle ID, the tool makes one from the name. Throws
/// an Error if the tool fails, or if something else has the project's name.
Task<Scaffold> initializeProject(QString folder, QString appName, QString bundleId, QString node, std::stop_token stop);

/// The version that the project depends on. Empty if the project doesn't name one.
QString getReactNativeVersion(const QString& project);
/// The versions of Node.js that React Native requires, according to its package. Empty if the package isn't installed.
QString requiredNodeVersion(const QString& project);
} // namespace ReactNativeProject
