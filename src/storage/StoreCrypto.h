#pragma once

#include "base/StoreState.h"
#include "config/KeychainManager.h"
#include "storage/AesGcm.h"

#include <QJsonObject>

/// Encrypts the contents of one store. Its key is in the keychain as base64, under a separate name for each store.
class StoreCrypto
{
public:
    StoreCrypto(QString keychainKeyName, QString encryptFailureLabel, QString decryptFailureLabel,
                KeychainManager& keychain);

    /// Reads the key. If there definitely isn't one, creates and saves it. If the store already `hasSealedData`, looks
    /// for its key in other keyrings first. Returns false if there's no key at the moment.
    Task<bool> loadEncryptionKey(bool hasSealedData);
    bool hasKey() const { return m_cipher.has_value(); }
    /// Why the key couldn't be read the last time. Returns `fine` if it was read or hasn't been requested yet.
    StoreState state() const { return m_state; }

    /// Returns nothing if there's no key, or if encrypting fails, which is logged.
    std::optional<QByteArray> encrypt(const QByteArray& data);
    /// Returns nothing if there's no key, or the box can't be decrypted. That isn't logged here, so that callers can
    /// log a single line for many boxes.
    std::optional<QByteArray> decrypt(const QByteArray& box);
    /// Looks in all keyrings for other keys with the same name. Boxes that one of them can decrypt are encrypted again
    /// with the current key. The others are returned empty.
    Task<QList<QByteArray>> reseal(QList<QByteArray> boxes);
    /// Like `decrypt`, but also returns nothing if the box doesn't contain a JSON object.
    std::optional<QJsonObject> decryptObject(const QByteArray& box);
    void logUnreadableRows(qsizetype count) const;

private:
    Task<StoreState> readOrCreateKey(bool hasSealedData);
    Task<QList<QByteArray>> keysFromAllKeyrings();

    QString m_keychainKeyName;
    QString m_encryptFailureLabel;
    QString m_decryptFailureLabel;
    KeychainManager& m_keychain;
    std::optional<AesGcm> m_cipher;
    StoreState m_state = StoreState::fine;
    bool m_isLoading = false;
    bool m_shouldRetry = false; ///< the key was requested again while it was being looked up
};
