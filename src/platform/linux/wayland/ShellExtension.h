#pragma once

#include "base/Task.h"

/// Quorin's extension for GNOME. The shell only lets extensions see the windows of other programs. It loads a new or
/// changed extension at the next login.
namespace ShellExtension {
/// Whether the extension is installed, even if the user has turned it off.
bool isInstalled();
/// Throws an Error if GNOME's settings can't be read.
Task<bool> isSwitchedOn();
/// Whether GNOME couldn't start the extension, for example because it doesn't support this version of GNOME.
Task<bool> hasFailed();
/// Copies the extension to the user's folder and turns it on. Throws an Error if that fails.
Task<> install();
/// Replaces the extension's files if they're from an older version of Quorin.
Task<> update();
} // namespace ShellExtension
