#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"

namespace Npm {
/// Installs the packages in the folder's package.json. No install scripts run, because a manifest from a model may
/// contain any command. Without a connection to the registry, the outcome is `notChecked`, because the files aren't at
/// fault.
Task<BuildResult> install(QString folder, std::stop_token stop);
/// Adds these packages to the folder's package.json, and installs everything in that file.
Task<BuildResult> install(QString folder, QStringList packages, std::stop_token stop);
/// Like `install`, but fails if the installation takes longer than the limit.
Task<BuildResult> installWithin(QString folder, std::optional<std::chrono::seconds> limit, std::stop_token stop);
/// Whether this output of npm or npx means that the registry couldn't be reached.
bool isRegistryUnreachable(const QString& output);
} // namespace Npm
