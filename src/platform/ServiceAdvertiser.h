#pragma once

#include "platform/Service.h"

#include <QByteArrayList>
#include <QString>

/// A network service, as described by DNS-SD.
struct NetworkService
{
    QString name; ///< shown to people
    QString type; ///< "_ipp._tcp"
    quint16 port = 0;
    QByteArrayList text; ///< the TXT record: "key=value", up to 255 bytes each

    bool operator==(const NetworkService&) const = default;
};

/// Announces a service on the local network. Failures are only logged.
class ServiceAdvertiser : public Service<ServiceAdvertiser>
{
public:
    static std::unique_ptr<ServiceAdvertiser> forThisDesktop();
    virtual ~ServiceAdvertiser() = default;

    /// Replaces the service that was announced before. If the name is taken, a number is added.
    virtual void advertise(NetworkService service) = 0;
    virtual void withdraw() = 0;
};
