#pragma once

#include "platform/Service.h"

#include <QList>
#include <QString>

struct InterfaceAddress
{
    enum class Kind { local, tailscale };

    Kind kind = Kind::local; ///< whether the interface connects to the local network or to Tailscale's
    QString interface;
    QString ip; ///< IPv4, with dots
};

/// How this computer is connected. These calls never wait for the network.
class NetworkInterfaces : public Service<NetworkInterfaces>
{
public:
    static std::unique_ptr<NetworkInterfaces> forThisDesktop();
    virtual ~NetworkInterfaces() = default;

    /// The addresses of active interfaces, in the system's order. Leaves out loopback, tunnels, and the bridges of
    /// virtual machines.
    virtual QList<InterfaceAddress> addresses() const = 0;
    /// True only if the system says that this interface can't wake the computer.
    virtual bool isWakeOnLanDisabled(const QString& interface) const = 0;
};
