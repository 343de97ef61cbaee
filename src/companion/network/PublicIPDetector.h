#pragma once

#include "base/Error.h"
#include "base/Task.h"

/// The address under which the internet sees this machine's router.
namespace PublicIPDetector {

class DetectError : public Error
{
public:
    DetectError() : Error(qtTrId("companion.error.publicIP")) {}
};

/// Services that answer a GET with the caller's address.
inline QStringList lookUpServices()
{
    return {QStringLiteral("https://api.ipify.org/"), QStringLiteral("https://ifconfig.me/ip")};
}

/// The first IPv4 address that one of them names, each within five seconds. Throws a DetectError.
Task<QString> fetch(QStringList services = lookUpServices(), std::stop_token stop = {});

} // namespace PublicIPDetector
