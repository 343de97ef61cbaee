#pragma once

#include "companion/devices/CompanionPairedDevices.h"
#include "companion/devices/SlidingWindowRateLimiter.h"

/// A caller whose token was accepted.
struct CompanionAuthIdentity
{
    QUuid deviceId;
    QString deviceName;

    bool operator==(const CompanionAuthIdentity&) const = default;
};

/// Accepts requests from paired devices only.
class CompanionAuth
{
public:
    static constexpr int requestsPerMinute = 60; ///< the limit for each device

    explicit CompanionAuth(CompanionPairedDevices& devices) : m_devices(devices) {}

    /// Takes the value of the Authorization header; throws a CompanionAuthError.
    Task<CompanionAuthIdentity> verify(QByteArray authorization);

private:
    CompanionPairedDevices& m_devices;
    SlidingWindowRateLimiter m_rateLimiter{requestsPerMinute, 60s};
};
