#pragma once

#include "platform/NetworkInterfaces.h"

#include <optional>

/// Finds the address at which devices on the same network can reach this computer.
namespace LANIPDetector {
/// The address that most likely belongs to a home or office network, with its interface.
std::optional<InterfaceAddress> detect();
/// Whether the address is in 100.64.0.0/10, the range that Tailscale uses.
bool isTailscaleCGNAT(const QString& ip);
} // namespace LANIPDetector
