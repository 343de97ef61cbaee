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
/// Asks Tailscale's tool and, when that fails or hangs for two seconds, the interfaces.
Task<TailscaleStatus> detect(std::stop_token stop = {});
} // namespace TailscaleDetector
