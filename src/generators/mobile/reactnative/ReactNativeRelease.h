#pragma once

#include "base/Task.h"

#include <QString>

/// Finds out from the registry which React Native this computer can run.
namespace ReactNativeRelease {
/// Whether this version of Node.js is in the range that a package states: "v20.20.2" is in "^20.19.4 || >= 22.11".
bool runsOn(const QString& node, const QString& range);

/// The newest release that runs on this version of Node.js and has a template. Empty if the registry doesn't answer.
/// Throws an Error if there's no such release.
Task<QString> newestReleaseFor(QString folder, QString node, std::stop_token stop);
/// The day on which the next minor release came out, because packages from later days may require that release.
/// Empty if this is the newest.
Task<QString> nextReleaseDay(QString folder, QString version, std::stop_token stop);
} // namespace ReactNativeRelease
