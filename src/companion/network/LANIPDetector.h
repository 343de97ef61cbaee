#pragma once

#include "platform/NetworkInterfaces.h"

#include <optional>

/// Where devices in the same network reach this machine.
namespace LANIPDetector {
/// The address that most likely belongs to a home or office network, with its interface.
std::optional<InterfaceAddress> detect();
/// Whether it lies in 100.64.0.0/10, from which Tailscale takes its addresses.
bool isTailscaleCGNAT(const QString& ip);
} // namespace LANIPDetector
