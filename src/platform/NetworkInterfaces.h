#pragma once

#include "platform/Service.h"

#include <QList>
#include <QString>

struct InterfaceAddress
{
    enum class Kind { local, tailscale };

    Kind kind = Kind::local; ///< `local` leads to the network that this machine is in
    QString interface;
    QString ip; ///< IPv4, dotted
};

/// How this machine is connected. No call waits for the network.
class NetworkInterfaces : public Service<NetworkInterfaces>
{
public:
    static std::unique_ptr<NetworkInterfaces> forThisDesktop();
    virtual ~NetworkInterfaces() = default;

    /// Of the interfaces that are up, in the system's order. Loopback, tunnels and the bridges of
    /// virtual machines are left out.
    virtual QList<InterfaceAddress> addresses() const = 0;
    /// True only when the system says that this interface won't wake the machine.
    virtual bool isWakingDisabled(const QString& interface) const = 0;
};
