#pragma once

#include "platform/linux/secrets/SecretFile.h"
#include "platform/SecretStore.h"

/// Stores secrets in the desktop's keyring, or in a file if there's none. Once there's a keyring, the secrets in the
/// file are moved there.
class LinuxSecretStore : public SecretStore
{
    Q_OBJECT

public:
    explicit LinuxSecretStore(const QString& filePath);

    Task<Secret> read(QString account) override;
    Task<QStringList> readAll(QString account) override;
    Task<bool> write(QString account, QString value) override;
    Task<bool> remove(QString account) override;
    Task<> unlock() override;
    bool isAsking() const override { return m_isAsking || m_writeCount > 0; }

    /// Logging in may unlock the keyring, but only some time after Quorin has started. Wait this long before asking the
    /// user.
    static constexpr std::chrono::milliseconds loginDelay = 5s;

private Q_SLOTS:
    void tryAgain();

private:
    Task<Secret> lookUp(QString account);
    Task<> unlockAutomatically();
    Task<> ask(bool (*unlock)(const QString&));
    Task<> announceWhenAvailable(QString account);
    Task<> moveToKeyring(bool mayCreateKeyring);

    SecretFile m_file;
    /// The last secret that couldn't be read or saved. Cleared as soon as one can be read.
    std::optional<QString> m_lastFailure;
    bool m_hasAsked = false; ///< whether the user was asked automatically, which happens only once
    bool m_isAsking = false;
    bool m_isMovingSecrets = false;
    int m_writeCount = 0; ///< saves that are in progress; each may ask the user for a keyring
};
