#pragma once

#include "platform/SecretStore.h"

#include <QHash>

/// Keeps secrets in memory and answers at once, unless it is told to be locked or to refuse what is written.
class ScriptedSecretStore : public SecretStore
{
public:
    QHash<QString, QString> secrets;
    bool locked = false;
    bool refusesWrites = false;

    void unlock() override
    {
        locked = false;
        Q_EMIT becameAvailable();
    }

    Task<Secret> read(QString account) override
    {
        if (locked)
            co_return Secret{};
        if (!secrets.contains(account))
            co_return Secret{Secret::Status::notFound, {}};
        co_return Secret{Secret::Status::found, secrets.value(account)};
    }

    Task<bool> write(QString account, QString value) override
    {
        if (locked || refusesWrites)
            co_return false;
        secrets.insert(account, value);
        co_return true;
    }

    Task<bool> remove(QString account) override { co_return !locked && secrets.remove(account); }
};
