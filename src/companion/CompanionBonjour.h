#pragma once

#include "platform/ServiceAdvertiser.h"

/// What a server announces on the local network. The server writes it, and other computers read it.
namespace CompanionBonjour {

constexpr QStringView serviceType = u"_quorin._tcp";

struct Config
{
    QString deviceName;
    QString appVersion;
    bool tailscaleAvailable = false; ///< the user has chosen Tailscale, whether or not it works

    bool operator==(const Config&) const = default;
};

NetworkService service(const Config& config, quint16 port);
/// If the device name is missing or empty, the service's name is used.
Config config(const NetworkService& service);

} // namespace CompanionBonjour
