#pragma once

#include "base/Task.h"

/// There is no common switch: Plasma, Xfce and GNOME each have their own.
namespace DoNotDisturb {
/// False as well where the switch is absent or can't be read.
Task<bool> isOn();
} // namespace DoNotDisturb
