#pragma once

#include "platform/SecretStore.h"

#include <QHash>

/// Quorin's secrets by account name, cached in memory.
class KeychainManager : public QObject
{
    Q_OBJECT

public:
    static KeychainManager& shared();

    explicit KeychainManager(SecretStore& store);

    Task<Secret> retrieve(QString key);
    /// Returns all values for this key from every keyring on this computer that isn't locked.
    Task<QStringList> retrieveAll(QString key) { return m_store.readAll(key); }
    /// Returns false if saving failed. The previous value is still valid then.
    Task<bool> save(QString key, QString value);
    /// Returns false if there was nothing to remove, or removing failed.
    Task<bool> remove(QString key);
    /// Asks the user to unlock the keyring, and waits for the answer. If they do, `becameAvailable` is sent.
    Task<> unlock() { return m_store.unlock(); }

Q_SIGNALS:
    /// Secrets that were unavailable can now be read.
    void becameAvailable();

private:
    /// After the keyring was deleted, saves the secrets in use again. Without its key, everything in a database would
    /// be lost, too.
    Task<> saveAgain();

    SecretStore& m_store;
    QHash<QString, QString> m_cache;
    int m_changeCount = 0;
};
