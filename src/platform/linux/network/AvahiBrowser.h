/*
 * Declares a browser that works on the bus connection it's given, both for watching a type of
 * service and for resolving a single one.
 */
#pragma once

#include "platform/ServiceBrowser.h"

#include <QDBusConnection>

/// Finds DNS-SD services through the Avahi daemon.
class AvahiBrowser : public ServiceBrowser
{
public:
    explicit AvahiBrowser(const QDBusConnection& bus) : m_bus(bus) {}

    Task<> browse(QString type, Listener listener, std::stop_token stop) override;
    Task<std::optional<ServiceAddress>> resolve(QString name, QString type) override;

private:
    QDBusConnection m_bus;
};
