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
    Task<bool> save(QString key, QString value);
    Task<bool> remove(QString key);

Q_SIGNALS:
    /// Secrets that were unavailable can be read now.
    void becameAvailable();

private:
    SecretStore& m_store;
    QHash<QString, QString> m_cache;
};
