#pragma once

#include "base/Task.h"
#include "platform/ServiceAdvertiser.h"

struct ServiceAddress
{
    QString host;
    quint16 port = 0;
};

/// Finds services that other computers announce on the local network. Throws an Error if this computer can't do that.
class ServiceBrowser : public Service<ServiceBrowser>
{
public:
    /// Called with the list of all available services, each name once, whenever it changes.
    using Listener = std::function<void(const QList<NetworkService>&)>;

    static std::unique_ptr<ServiceBrowser> forThisDesktop();
    virtual ~ServiceBrowser() = default;

    /// Continues until a stop is requested. The listener isn't called after that.
    virtual Task<> browse(QString type, Listener listener, std::stop_token stop) = 0;
    /// Prefers an IPv4 address. Returns nothing if the service has no usable address.
    virtual Task<std::optional<ServiceAddress>> resolve(QString name, QString type) = 0;
};
