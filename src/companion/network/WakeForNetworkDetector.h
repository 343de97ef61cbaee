#pragma once

#include "companion/network/LANIPDetector.h"

namespace WakeForNetworkDetector {

/// Whether the local network may wake this machine. True also when that can't be told.
inline bool isEnabled()
{
    const std::optional<InterfaceAddress> local = LANIPDetector::detect();
    return !local || !NetworkInterfaces::shared().isWakingDisabled(local->interface);
}

} // namespace WakeForNetworkDetector
