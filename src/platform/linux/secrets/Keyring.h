#pragma once

#include <QStringList>

/// The keyrings of the desktop's Secret Services. The calls block until the service answers: only for worker threads.
/// What it says of its failures stands in the log.
///
/// Two desktops of one user may have a service each. The secrets stay with the one that has got them first.
namespace Keyring {

/// `noKeyring`: the service runs, and would make one for the first secret, unless the user has refused that. Or the
/// service that had the secrets is uninstalled, and there is no other.
enum class Status { done, notFound, noKeyring, unavailable, noService };

/// What is known of where the secrets are.
struct Home
{
    bool hasSecrets = false; ///< some are in a keyring
    QString service = {};    ///< the one that has them; empty where that isn't known yet
};

struct Answer
{
    Status status;
    QString value = {};
    QString service = {}; ///< that has the secret
};

/// Never asks the user.
Answer read(const Home& home, const QString& account);
/// Never asks the user. What the account holds in any keyring that is open, whoever keeps it.
QStringList readAll(const QString& account);
/// Asks the user to unlock the keyring, or to make one. Who has refused isn't asked again until they want `unlockAll`.
Answer write(const Home& home, const QString& account, const QString& value);
Status remove(const Home& home, const QString& account);

/// Asks as `write` does, and waits for the answer. False when the keyring stays locked.
bool unlock(const Home& home);
/// For a user who wants to be asked: also after a refusal, and for all keyrings that are locked where the usual one
/// isn't. False when that has opened nothing.
bool unlockAll(const Home& home);

/// Whether the user has refused the last question.
bool hasRefused();

} // namespace Keyring
