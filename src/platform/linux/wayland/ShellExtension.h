#pragma once

#include "base/Task.h"

/// GNOME's shell tells nobody of other programs' windows but its extensions. This one is Quorin's. The shell finds a
/// new one, and the changes of an old one, at the next login.
namespace ShellExtension {
/// Also when the user has switched it off again.
bool isInstalled();
/// Throws an Error when GNOME's settings can't be read.
Task<bool> isSwitchedOn();
/// Puts it into the user's folder and switches it on. Throws an Error when that fails.
Task<> install();
/// Renews the files of an older Quorin.
Task<> update();
} // namespace ShellExtension
