#pragma once

#include "base/Task.h"

/// The desktop's Do Not Disturb switch. Plasma, Xfce, and GNOME each have their own.
namespace DoNotDisturb {
/// Whether the switch is on. False if there isn't one, or if it can't be read.
Task<bool> isOn();
} // namespace DoNotDisturb
