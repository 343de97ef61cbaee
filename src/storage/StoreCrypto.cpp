#include "storage/StoreCrypto.h"

#include "base/Log.h"

#include <openssl/rand.h>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

StoreCrypto::StoreCrypto(QString keychainKeyName, QString encryptFailureLabel, QString decryptFailureLabel,
                         KeychainManager& keychain)
    : m_keychainKeyName(std::move(keychainKeyName)), m_encryptFailureLabel(std::move(encryptFailureLabel)),
      m_decryptFailureLabel(std::move(decryptFailureLabel)), m_keychain(keychain)
{
}

Task<bool> StoreCrypto::loadEncryptionKey(bool hasSealedData)
{
    m_shouldRetry = true;
    // Don't look up the key twice at the same time. Each call might create one, and everything encrypted with the first
    // would be lost. If the current attempt fails, this call makes it try again.
    if (std::exchange(m_isLoading, true))
        co_return false;
    while (!hasKey() && std::exchange(m_shouldRetry, false))
        m_state = co_await readOrCreateKey(hasSealedData);
    m_isLoading = false;
    co_return hasKey();
}

Task<StoreState> StoreCrypto::readOrCreateKey(bool hasSealedData)
{
    const Secret secret = co_await m_keychain.retrieve(m_keychainKeyName);
    if (secret.status == Secret::Status::unavailable)
        co_return secret.isDamaged ? StoreState::keyDamaged : StoreState::locked;

    QByteArray key = QByteArray::fromBase64(secret.value.toLatin1());
    if (secret.status == Secret::Status::notFound) {
        // Use an existing key instead of encrypting everything again with a new one. KDE's keyring only saves new keys
        // to disk after several seconds, so if the session ended before that, all data would be lost.
        if (hasSealedData)
            key = (co_await keysFromAllKeyrings()).value(0);
        if (key.isEmpty()) {
            key.resize(AesGcm::keySize);
            if (RAND_priv_bytes(reinterpret_cast<uchar*>(key.data()), AesGcm::keySize) != 1)
                co_return StoreState::keyNotSaved;
        }
        if (!co_await m_keychain.save(m_keychainKeyName, QString::fromLatin1(key.toBase64())))
            co_return StoreState::keyNotSaved;
    } else if (key.size() != AesGcm::keySize) {
        logLine(u"The secret %1 isn't a key"_s.arg(m_keychainKeyName));
        co_return StoreState::keyDamaged;
    }
    m_cipher.emplace(key);
    co_return StoreState::fine;
}

Task<QList<QByteArray>> StoreCrypto::keysFromAllKeyrings()
{
    QList<QByteArray> keys;
    for (const QString& value : co_await m_keychain.retrieveAll(m_keychainKeyName)) {
        if (const QByteArray key = QByteArray::fromBase64(value.toLatin1()); key.size() == AesGcm::keySize)
            keys.append(key);
    }
    co_return keys;
}

Task<QList<QByteArray>> StoreCrypto::reseal(QList<QByteArray> boxes)
{
    const auto work = [boxes, keys = co_await keysFromAllKeyrings(), own = m_cipher]() mutable {
        for (QByteArray& box : boxes) {
            std::optional<QByteArray> data;
            for (auto key = keys.cbegin(); !data && key != keys.cend(); ++key)
                data = AesGcm(*key).open(box);
            box = data ? own->seal(*data).value_or(QByteArray()) : QByteArray();
        }
        return boxes;
    };
    co_return co_await onWorker(work);
}

std::optional<QByteArray> StoreCrypto::encrypt(const QByteArray& data)
{
    if (!m_cipher)
        return {};
    std::optional<QByteArray> box = m_cipher->seal(data);
    if (!box)
        logLine(u"%1: %2 bytes"_s.arg(m_encryptFailureLabel).arg(data.size()));
    return box;
}

std::optional<QByteArray> StoreCrypto::decrypt(const QByteArray& box)
{
    return m_cipher ? m_cipher->open(box) : std::nullopt;
}

std::optional<QJsonObject> StoreCrypto::decryptObject(const QByteArray& box)
{
    const QJsonDocument content = QJsonDocument::fromJson(decrypt(box).value_or(QByteArray()));
    return content.isObject() ? std::optional(content.object()) : std::nullopt;
}

void StoreCrypto::logUnreadableRows(qsizetype count) const
{
    logLine(u"%1: %2 rows"_s.arg(m_decryptFailureLabel).arg(count));
}
