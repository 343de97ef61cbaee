#pragma once

#include "base/Task.h"
#include "codegen/repair/BuildResult.h"

namespace Npm {
/// Installs what the folder's package.json names. No script is run, since a model's manifest may name any command.
/// Without a connection to the registry the outcome is `notChecked`: nothing is wrong with the files then.
Task<BuildResult> install(QString folder, std::stop_token stop);
/// Adds these packages to the folder's package.json, and installs all that it names.
Task<BuildResult> install(QString folder, QStringList packages, std::stop_token stop);
/// Like `install`, but with a limit an installation that outlasts it has failed.
Task<BuildResult> installWithin(QString folder, std::optional<std::chrono::seconds> limit, std::stop_token stop);
/// Whether this output of npm or npx says that the registry could not be reached.
bool foundNoRegistry(const QString& output);
} // namespace Npm
