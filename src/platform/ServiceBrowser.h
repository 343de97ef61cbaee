#pragma once

#include "base/Task.h"
#include "platform/ServiceAdvertiser.h"

struct ServiceAddress
{
    QString host;
    quint16 port = 0;
};

/// Finds the services that machines on the local network announce. Where this machine can't, an Error is thrown.
class ServiceBrowser : public Service<ServiceBrowser>
{
public:
    /// Gets all services that are there, each name once, whenever that changes.
    using Listener = std::function<void(const QList<NetworkService>&)>;

    static std::unique_ptr<ServiceBrowser> forThisDesktop();
    virtual ~ServiceBrowser() = default;

    /// Goes on until the stop, after which the listener isn't called any more.
    virtual Task<> browse(QString type, Listener listener, std::stop_token stop) = 0;
    /// An IPv4 address where there is one. Nothing when the service has no address that can be used.
    virtual Task<std::optional<ServiceAddress>> resolve(QString name, QString type) = 0;
};
