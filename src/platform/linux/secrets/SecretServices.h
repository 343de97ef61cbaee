#pragma once

#include <QStringList>

/// The programs on the session bus that store secrets. Desktops use the name `org.freedesktop.secrets` for different
/// ones, so each is called by its own name. The calls block, so only use them on worker threads.
namespace SecretServices {

/// The service that this desktop uses, which is started if necessary. Empty if there isn't one.
QString preferred();
/// All services on this computer, with the default one first.
QStringList all();
/// Whether the bus starts this service in every session. Other services may not exist in the next one.
bool isPermanent(const QString& service);
/// Whether a desktop's service can't be started anymore. Other services exist only while the user runs them.
bool isUninstalled(const QString& service);

} // namespace SecretServices
