/*
 * Keeps one value per account in a hash, while flags decide whether it can be reached. While
 * `isLocked` is set, reads leave these values out, and `write` and `remove` return false, until
 * `unlock` clears it. `refusesWrites` affects `write` alone.
 */
#pragma once

#include "platform/SecretStore.h"

#include <QHash>

/// Keeps secrets in memory and answers immediately. A test can lock it or make it refuse to write.
class ScriptedSecretStore : public SecretStore
{
public:
    QHash<QString, QString> secrets;
    QMultiHash<QString, QString> otherKeyrings; ///< the secrets in the keyrings of other desktops
    bool isLocked = false;
    bool refusesWrites = false;
    bool isAskingUser = false;

    bool isAsking() const override { return isAskingUser; }

    Task<> unlock() override
    {
        isLocked = false;
        // Emitted after the flag is cleared, so a listener that reads at once gets the secrets.
        Q_EMIT becameAvailable();
        co_return;
    }

    Task<Secret> read(QString account) override
    {
        // Checked first, so a locked store gives the same answer whether or not the account
        // exists.
        if (isLocked)
            co_return Secret{};
        if (!secrets.contains(account))
            co_return Secret{Secret::Status::notFound, {}};
        co_return Secret{Secret::Status::found, secrets.value(account)};
    }

    Task<QStringList> readAll(QString account) override
    {
        QStringList values = otherKeyrings.values(account);
        // This store's own value comes first. Those from other keyrings are returned even while
        // it's locked.
        if (!isLocked && secrets.contains(account))
            values.prepend(secrets.value(account));
        co_return values;
    }

    Task<bool> write(QString account, QString value) override
    {
        if (isLocked || refusesWrites)
            co_return false;
        secrets.insert(account, value);
        co_return true;
    }

    Task<bool> remove(QString account) override { co_return !isLocked && secrets.remove(account); }
};
