#pragma once

#include "base/Task.h"

#include <optional>

struct TailscaleStatus
{
    bool installed = false;
    std::optional<QString> ip;

    bool signedIn() const { return ip.has_value(); }
    bool operator==(const TailscaleStatus&) const = default;
};

namespace TailscaleDetector {
/// Asks the `tailscale` command. If that fails or takes more than two seconds, looks at the network interfaces.
Task<TailscaleStatus> detect(std::stop_token stop = {});
} // namespace TailscaleDetector
