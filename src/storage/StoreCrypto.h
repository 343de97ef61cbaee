#pragma once

#include "base/StoreState.h"
#include "config/KeychainManager.h"
#include "storage/AesGcm.h"

#include <QJsonObject>

/// Seals what one store writes. The key lies in the keychain, in base64 under a name of its own.
class StoreCrypto
{
public:
    StoreCrypto(QString keychainKeyName, QString encryptFailureLabel, QString decryptFailureLabel,
                KeychainManager& keychain);

    /// Reads the key, or makes one and saves it when there certainly is none. What `isSealed` already may need one that
    /// another keyring has. False while no key can be had.
    Task<bool> loadEncryptionKey(bool isSealed);
    bool hasKey() const { return m_cipher.has_value(); }
    /// Why the last look-up brought no key; fine when it did, and until the first has ended.
    StoreState state() const { return m_state; }

    /// Nothing without a key; another failure is logged.
    std::optional<QByteArray> encrypt(const QByteArray& data);
    /// Nothing without a key, or when the box doesn't open. Whoever opens many boxes then logs how many failed.
    std::optional<QByteArray> decrypt(const QByteArray& box);
    /// The boxes that open with another key which a keyring has under this one's name, sealed anew with this one. The
    /// others come back empty.
    Task<QList<QByteArray>> reseal(QList<QByteArray> boxes);
    /// Nothing also when the box holds no JSON object.
    std::optional<QJsonObject> decryptObject(const QByteArray& box);
    void logUnopened(qsizetype count) const;

private:
    Task<StoreState> readOrMakeKey(bool isSealed);
    Task<QList<QByteArray>> keysOfAllKeyrings();

    QString m_keychainKeyName;
    QString m_encryptFailureLabel;
    QString m_decryptFailureLabel;
    KeychainManager& m_keychain;
    std::optional<AesGcm> m_cipher;
    StoreState m_state = StoreState::fine;
    bool m_isLoading = false;
    bool m_isWanted = false; ///< since the last look-up began
};
