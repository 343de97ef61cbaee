/*
 * Turns an Authorization header into a device's identity: it parses the token, looks up the device
 * that the token names, and checks the signature and times with that device's stored key.
 */
#include "companion/devices/CompanionAuth.h"

#include "companion/devices/BearerToken.h"
#include "companion/devices/CompanionAuthError.h"

using enum CompanionAuthError::Kind;

Task<CompanionAuthIdentity> CompanionAuth::verify(QByteArray authorization)
{
    const BearerToken token(authorization);
    std::optional<PairedDevice> device;
    try {
        device = co_await m_devices.get(token.deviceId());
    } catch (const Error&) {
        // Not `unknownDevice`, which would make the device give up its pairing.
        throw CompanionAuthError(devicesUnreadable);
    }
    const std::optional<QByteArray> key = device ? device->publicKey() : std::nullopt;
    if (!key)
        throw CompanionAuthError(unknownDevice);
    token.check(*key, QDateTime::currentSecsSinceEpoch());
    // Comes after the signature check, so that forged tokens can't use up the device's requests.
    if (const std::optional<int> wait = m_rateLimiter.recordAndCheck(token.deviceId()))
        throw CompanionAuthError(rateLimited, *wait);
    co_return {token.deviceId(), device->name};
}
