#pragma once

#include "base/Task.h"

#include <QString>

/// Which React Native this machine can run, by what the registry says.
namespace ReactNativeRelease {
/// Whether this version of Node.js lies in the range that a package states: "v20.20.2" in "^20.19.4 || >= 22.11".
bool runsOn(const QString& node, const QString& range);

/// The newest release that runs on this version of Node.js and has a template; empty when the registry doesn't tell.
/// Throws an Error when there is none.
Task<QString> newestFor(QString folder, QString node, std::stop_token stop);
/// The day on which the next minor release came out, since packages from later days may need that. Empty for the
/// newest.
Task<QString> dayOfNext(QString folder, QString version, std::stop_token stop);
} // namespace ReactNativeRelease
