#pragma once

#include <QStringList>

/// The keyrings of the desktop's Secret Services. The calls block until the service answers, so only use them on worker
/// threads. Errors are logged.
///
/// If a user has several desktops, each may have its own service. The secrets stay in the service that stored them
/// first.
namespace Keyring {

/// `noKeyring` means that the service is running, and would create a keyring for the first secret, unless the user has
/// refused that. It's also returned if the service with the secrets has been uninstalled, and there's no other.
enum class Status { done, notFound, noKeyring, unavailable, noService };

struct Answer
{
    Status status;
    QString value = {};
    QString service = {}; ///< the service with the secret
};

// `home` is the service with the secrets. It's empty if there are none yet.

/// Looks up a secret without ever asking the user.
Answer read(const QString& home, const QString& account);
/// Returns the account's secrets in all unlocked keyrings of all services. Never asks the user.
QStringList readAll(const QString& account);
/// Asks the user to unlock the keyring or to create one. If they refuse, they aren't asked again until `unlockAll` is
/// called.
Answer write(const QString& home, const QString& account, const QString& value);
Status remove(const QString& home, const QString& account);

/// Asks like `write`, and waits for the answer. Returns false if the keyring stays locked.
bool unlock(const QString& home);
/// For users who want to be asked: works even after a refusal. If the default keyring isn't locked, asks for all other
/// locked keyrings. Returns false if nothing was unlocked.
bool unlockAll(const QString& home);

/// Whether the user has refused the last question.
bool hasRefused();

} // namespace Keyring
