#pragma once

#include "platform/Service.h"

#include <QByteArrayList>
#include <QString>

/// A service as DNS-SD describes it.
struct NetworkService
{
    QString name; ///< for people
    QString type; ///< "_ipp._tcp"
    quint16 port = 0;
    QByteArrayList text; ///< the TXT record: "key=value", at most 255 bytes each

    bool operator==(const NetworkService&) const = default;
};

/// Announces one service on the local network. Where the machine can't, that is logged and nothing else happens.
class ServiceAdvertiser : public Service<ServiceAdvertiser>
{
public:
    static std::unique_ptr<ServiceAdvertiser> forThisDesktop();
    virtual ~ServiceAdvertiser() = default;

    /// Replaces the service announced before. A name that is taken gets a number.
    virtual void advertise(NetworkService service) = 0;
    virtual void withdraw() = 0;
};
