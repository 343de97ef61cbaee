#pragma once

#include "platform/ServiceBrowser.h"

struct DiscoveredPairedMac
{
    QString id; ///< the name of its service
    QString name;
    QString version;
    bool tailscaleAvailable = false;
};

/// Machines on the local network that serve their models.
namespace PairedHostDiscovery {

/// Passes on all that are there, sorted by name, whenever that changes, until the stop. Throws an Error when this
/// machine can't look.
Task<> browse(std::function<void(const QList<DiscoveredPairedMac>&)> onHosts, std::stop_token stop);

/// Where one of them listens. Throws an Error.
Task<ServiceAddress> resolve(QString serviceName);

} // namespace PairedHostDiscovery
