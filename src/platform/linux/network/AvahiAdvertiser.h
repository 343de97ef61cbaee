#pragma once

#include "base/Task.h"
#include "platform/ServiceAdvertiser.h"

#include <optional>
#include <QDBusConnection>
#include <QDBusServiceWatcher>

/// Announces a DNS-SD service through the Avahi daemon. Announces it again whenever the daemon starts.
class AvahiAdvertiser : public QObject, public ServiceAdvertiser
{
    Q_OBJECT

public:
    explicit AvahiAdvertiser(const QDBusConnection& bus);

    void advertise(NetworkService service) override;
    void withdraw() override;

private Q_SLOTS:
    void groupStateChanged(int state);

private:
    void republish();
    Task<> publish(NetworkService service, std::stop_token stop);
    void freeGroup();

    QDBusConnection m_bus;
    QDBusServiceWatcher m_daemonWatcher;
    std::optional<NetworkService> m_service;
    int m_nameNumber = 1;
    QString m_groupPath; ///< the path of the daemon's entry group for the service
    std::stop_source m_publishingStop;
};
