#include "remote/PairedHostDiscovery.h"

#include "base/Error.h"
#include "companion/CompanionBonjour.h"

Task<> PairedHostDiscovery::browse(std::function<void(const QList<DiscoveredPairedMac>&)> onHosts, std::stop_token stop)
{
    const auto list = [onHosts](const QList<NetworkService>& services) {
        QList<DiscoveredPairedMac> hosts;
        for (const NetworkService& service : services) {
            const CompanionBonjour::Config config = CompanionBonjour::config(service);
            hosts.append({service.name, config.deviceName, config.appVersion, config.tailscaleAvailable});
        }
        std::ranges::sort(hosts, {}, &DiscoveredPairedMac::name);
        onHosts(hosts);
    };
    return ServiceBrowser::shared().browse(CompanionBonjour::serviceType.toString(), list, std::move(stop));
}

Task<ServiceAddress> PairedHostDiscovery::resolve(QString serviceName)
{
    std::optional<ServiceAddress> address;
    try {
        address = co_await ServiceBrowser::shared().resolve(serviceName, CompanionBonjour::serviceType.toString());
    } catch (const Error&) {
        throw Error(qtTrId("remote.resolve.timeout"));
    }
    if (!address)
        throw Error(qtTrId("remote.resolve.unresolved"));
    co_return *address;
}
