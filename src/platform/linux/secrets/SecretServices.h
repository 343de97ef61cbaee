#pragma once

#include <QStringList>

/// The programs on the session bus that keep secrets. Desktops give the name `org.freedesktop.secrets` to different
/// ones, so each is called by a name of its own. These calls block: only for worker threads.
namespace SecretServices {

/// The one that this desktop uses, which starts if need be; empty where there is none.
QString usual();
/// All that this machine has, the usual one first.
QStringList all();
/// Whether the bus starts it in every session. Another one may be gone after this.
bool isPermanent(const QString& service);
/// Whether it is a desktop's, which the bus would start if it were still there. Others come when the user starts them.
bool isUninstalled(const QString& service);

} // namespace SecretServices
