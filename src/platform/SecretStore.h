#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>
#include <QString>

/// What a look-up found. `unavailable` (locked, hung, no service) says nothing about whether the secret exists.
struct Secret
{
    enum class Status { found, notFound, unavailable };

    Status status = Status::unavailable;
    QString value = {};
    bool isDamaged = false; ///< unavailable because the file that holds the secrets can't be read

    bool operator==(const Secret&) const = default;
};

/// The desktop's keeper of passwords and keys. An account names one secret.
class SecretStore : public QObject, public Service<SecretStore>
{
    Q_OBJECT

public:
    static std::unique_ptr<SecretStore> forThisDesktop();

    /// Where secrets are locked, the first look-up has the desktop ask the user to unlock them.
    virtual Task<Secret> read(QString account) = 0;
    /// All values that an account has anywhere on this machine, as far as nothing is locked: another desktop may have
    /// left some.
    virtual Task<QStringList> readAll(QString account) = 0;
    /// Replaces an older value in one step; false when the store kept what it had.
    virtual Task<bool> write(QString account, QString value) = 0;
    /// False when there was nothing to remove or the store refused.
    virtual Task<bool> remove(QString account) = 0;
    /// For a user who tries again: has the desktop ask them to unlock what is locked, and waits for the answer.
    /// `becameAvailable` tells when they have.
    virtual Task<> unlock() = 0;
    /// Whether the desktop may be asking the user to unlock or make a keyring.
    virtual bool isAsking() const { return false; }

Q_SIGNALS:
    /// Secrets that were unavailable can be read now.
    void becameAvailable();
    /// The user has deleted a keyring, perhaps the one with these secrets.
    void keyringDeleted();
};
