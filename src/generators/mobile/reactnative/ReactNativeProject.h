#pragma once

#include "codegen/stack/Stack.h"

/// The project that React Native's own tool makes.
namespace ReactNativeProject {
/// A name that the tool takes, and that of the project's folder: "note taker" is Notetaker.
QString sanitizeAppName(const QString& appName);

/// Makes the project below this folder for this version of Node.js, with the source folders and our scripts; one that
/// an earlier run made is used again. Throws an Error when the tool fails, or when anything else has the project's
/// name.
/// Without a bundle ID the tool makes one of the name.
Task<Scaffold> initializeProject(QString folder, QString appName, QString bundleId, QString node, std::stop_token stop);

/// The version that the project depends on; empty when it names none.
QString getReactNativeVersion(const QString& project);
/// The versions of Node.js that it runs on, as its package states them; empty when it isn't installed.
QString neededNode(const QString& project);
} // namespace ReactNativeProject
