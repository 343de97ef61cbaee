#pragma once

#include "platform/ServiceAdvertiser.h"

/// What a server tells the local network about itself, for both ends: one writes it, the other reads it.
namespace CompanionBonjour {

constexpr QStringView serviceType = u"_quorin._tcp";

struct Config
{
    QString deviceName;
    QString appVersion;
    bool tailscaleAvailable = false; ///< the user's choice of a connection mode, whether or not it works

    bool operator==(const Config&) const = default;
};

NetworkService service(const Config& config, quint16 port);
/// The service's name stands in for a missing or empty device name.
Config config(const NetworkService& service);

} // namespace CompanionBonjour
