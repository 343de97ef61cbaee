#pragma once

#include "platform/linux/secrets/SecretFile.h"
#include "platform/SecretStore.h"

/// Keeps secrets in the desktop's keyring, and in the file on a machine that has none. They move once it has one.
class LinuxSecretStore : public SecretStore
{
    Q_OBJECT

public:
    explicit LinuxSecretStore(const QString& filePath);

    Task<Secret> read(QString account) override;
    Task<bool> write(QString account, QString value) override;
    Task<bool> remove(QString account) override;
    void unlock() override;

private Q_SLOTS:
    void tryAgain();

private:
    Task<Secret> lookUp(QString account);
    Task<> askToUnlock();
    Task<> announceWhenAvailable(QString account);
    Task<> moveToKeyring(bool mayMakeOne);

    SecretFile m_file;
    /// The last secret that couldn't be looked up, until one can.
    std::optional<QString> m_missed;
    bool m_isAsking = false;
    bool m_isMoving = false;
};
