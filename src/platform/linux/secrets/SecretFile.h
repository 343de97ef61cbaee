#pragma once

#include "platform/linux/secrets/Keyring.h"
#include "platform/SecretStore.h"

#include <optional>
#include <QJsonObject>

/// Remembers where this computer stores its secrets, so that they don't seem lost if the keyring isn't available. Also
/// stores the secrets until there's a keyring.
class SecretFile
{
public:
    explicit SecretFile(QString path) : m_path(std::move(path)) {}

    /// The service whose keyring has the secrets. Empty if there are none yet. Returns nothing if new secrets go into
    /// this file instead of a keyring, or if the file can't be read.
    std::optional<QString> keyring() const;
    /// Remembers that this service's keyring has the secrets, including `movedSecrets`, which came from this file.
    /// Returns false if the file contains other secrets, or can't be written.
    bool chooseKeyring(const QString& service, const QJsonObject& movedSecrets = {}) const;
    /// Call this if there's no keyring anymore. New secrets are then stored in this file.
    void abandonKeyring() const;
    /// Remembers that the user doesn't want a new keyring for the secrets in this file, not even in later sessions.
    void declineKeyring() const;
    bool isKeyringDeclined() const { return load().isKeyringDeclined; }

    Secret read(const QString& account) const;
    bool write(const QString& account, const QString& value) const;
    bool remove(const QString& account) const;

    /// All secrets in this file.
    QJsonObject secrets() const { return load().secrets; }

private:
    /// What stores the secrets. `unreadable` means that this file exists but can't be read.
    enum class Keeper { undecided, keyring, file, unreadable };

    struct Contents
    {
        Keeper keeper = Keeper::undecided;
        QJsonObject secrets = {};
        QString service = {}; ///< has the keyring
        bool isKeyringDeclined = false;
    };

    Contents load() const;
    bool save(const Contents& contents) const;

    QString m_path;
    mutable bool m_hasLoggedUnreadable = false;
};
