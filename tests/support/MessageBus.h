#pragma once

#include "support/ServerProcess.h"

#include <QTemporaryDir>

/// A D-Bus daemon that ends with this object. It only starts services that it was told about.
class MessageBus
{
public:
    MessageBus();

    QString address() const { return m_address; }
    /// Lists a service as one that the bus can start. It must be running when a client needs it.
    void announce(const QString& service) const;
    /// Starts this computer's own service when a client needs it.
    void offer(const QString& service) const;
    /// Removes a service from the bus, as if its package had been uninstalled.
    void withdraw(const QString& service) const;

private:
    QTemporaryDir m_folder;
    ServerProcess m_daemon;
    QString m_address;
};
