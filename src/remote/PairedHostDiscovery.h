#pragma once

#include "platform/ServiceBrowser.h"

struct DiscoveredPairedMac
{
    QString id; ///< the name of its network service
    QString name;
    QString version;
    bool tailscaleAvailable = false;
};

/// Finds computers on the local network that share their models.
namespace PairedHostDiscovery {

/// Calls `onHosts` with all computers, sorted by name, whenever the list changes, until a stop is requested. Throws an
/// Error if this computer can't search the network.
Task<> browse(std::function<void(const QList<DiscoveredPairedMac>&)> onHosts, std::stop_token stop);

/// Looks up the address of one of these computers. Throws an Error.
Task<ServiceAddress> resolve(QString serviceName);

} // namespace PairedHostDiscovery
