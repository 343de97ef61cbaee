#pragma once

#include "companion/network/LANIPDetector.h"

namespace WakeForNetworkDetector {

/// Whether the local network can wake this computer. True if that's unknown.
inline bool isEnabled()
{
    const std::optional<InterfaceAddress> local = LANIPDetector::detect();
    return !local || !NetworkInterfaces::shared().isWakeOnLanDisabled(local->interface);
}

} // namespace WakeForNetworkDetector
