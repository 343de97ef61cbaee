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
    Task<QStringList> readAll(QString account) override;
    Task<bool> write(QString account, QString value) override;
    Task<bool> remove(QString account) override;
    Task<> unlock() override;
    bool isAsking() const override { return m_isAsking || m_writeCount > 0; }

    /// A login may open the keyring itself, so long after it has started Quorin. Then the user is asked.
    static constexpr std::chrono::milliseconds loginTime = 5s;

private Q_SLOTS:
    void tryAgain();

private:
    Task<Secret> lookUp(QString account);
    Task<> unlockUnasked();
    Task<> ask(bool (*unlock)(const Keyring::Home&));
    Task<> announceWhenAvailable(QString account);
    Task<> moveToKeyring(bool mayMakeOne);

    SecretFile m_file;
    /// The last secret that couldn't be looked up or stored, until one can be looked up.
    std::optional<QString> m_missed;
    bool m_hasAsked = false; ///< by itself, which it does once
    bool m_isAsking = false;
    bool m_isMoving = false;
    int m_writeCount = 0; ///< under way, each of which may ask the user for a keyring
};
