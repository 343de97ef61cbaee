#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>
#include <QString>

/// The result of looking up a secret. `unavailable` (locked, hanging, or no service) doesn't say whether the secret
/// exists.
struct Secret
{
    enum class Status { found, notFound, unavailable };

    Status status = Status::unavailable;
    QString value = {};
    bool isDamaged = false; ///< unavailable because the file with the secrets can't be read

    bool operator==(const Secret&) const = default;
};

/// Where the desktop stores passwords and keys. Each account has one secret.
class SecretStore : public QObject, public Service<SecretStore>
{
    Q_OBJECT

public:
    static std::unique_ptr<SecretStore> forThisDesktop();

    /// If the secrets are locked, the desktop asks the user to unlock them, but only the first time.
    virtual Task<Secret> read(QString account) = 0;
    /// All values that an account has anywhere on this computer, except those that are locked. Another desktop may have
    /// left some.
    virtual Task<QStringList> readAll(QString account) = 0;
    /// Replaces the earlier value in one step. Returns false if the store still has the earlier one.
    virtual Task<bool> write(QString account, QString value) = 0;
    /// Returns false if there was nothing to remove, or if the store refused.
    virtual Task<bool> remove(QString account) = 0;
    /// For users who try again: makes the desktop ask them to unlock their secrets, and waits for the answer. If they
    /// agree, `becameAvailable` is sent.
    virtual Task<> unlock() = 0;
    /// Whether the desktop may be asking the user to unlock or create a keyring.
    virtual bool isAsking() const { return false; }

Q_SIGNALS:
    /// Secrets that weren't available can be read now.
    void becameAvailable();
    /// The user has deleted a keyring, which may have contained these secrets.
    void keyringDeleted();
};
