#pragma once

#include "platform/SecretStore.h"

#include <QHash>

/// Quorin's secrets by account name, with a cache in memory.
class KeychainManager : public QObject
{
    Q_OBJECT

public:
    static KeychainManager& shared();

    explicit KeychainManager(SecretStore& store);

    Task<Secret> retrieve(QString key);
    /// All values that it has anywhere on this machine, as far as nothing is locked.
    Task<QStringList> retrieveAll(QString key) { return m_store.readAll(key); }
    /// False when the store refused; the value from before then still holds.
    Task<bool> save(QString key, QString value);
    /// False when there was nothing to remove or the store refused.
    Task<bool> remove(QString key);
    /// Asks the user for what is locked, and waits for the answer. `becameAvailable` tells when they have unlocked it.
    Task<> unlock() { return m_store.unlock(); }

Q_SIGNALS:
    /// Secrets that were unavailable can be read now.
    void becameAvailable();

private:
    /// What is in use goes on being kept: without its key, all that a database holds would be lost with the keyring.
    Task<> storeAgain();

    SecretStore& m_store;
    QHash<QString, QString> m_cache;
    int m_changes = 0;
};
