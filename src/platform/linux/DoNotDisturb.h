#pragma once

#include "base/Task.h"

/// Plasma, Xfce, and GNOME each have their own switch for this.
namespace DoNotDisturb {
/// Also false if there's no such switch, or if it can't be read.
Task<bool> isOn();
} // namespace DoNotDisturb
