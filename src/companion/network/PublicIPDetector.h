#pragma once

#include "base/Error.h"
#include "base/Task.h"

/// Finds the address that this computer's router has on the internet.
namespace PublicIPDetector {

class DetectError : public Error
{
public:
    DetectError() : Error(qtTrId("companion.error.publicIP")) {}
};

/// Services that answer a GET request with the caller's address.
inline QStringList lookUpServices()
{
    return {QStringLiteral("https://api.ipify.org/"), QStringLiteral("https://ifconfig.me/ip")};
}

/// The first IPv4 address that a service returns. Each one gets five seconds. Throws a DetectError.
Task<QString> fetch(QStringList services = lookUpServices(), std::stop_token stop = {});

} // namespace PublicIPDetector
