#pragma once

#include "support/ServerProcess.h"

#include <QTemporaryDir>

/// A D-Bus daemon that runs as long as this object, and starts only the services that it is told.
class MessageBus
{
public:
    MessageBus();

    QString address() const { return m_address; }
    /// Lets clients start this service, which they must find running.
    void announce(const QString& service) const;
    /// Starts this machine's service when a client wants it.
    void offer(const QString& service) const;
    /// As when its package is uninstalled.
    void withdraw(const QString& service) const;

private:
    QTemporaryDir m_folder;
    ServerProcess m_daemon;
    QString m_address;
};
