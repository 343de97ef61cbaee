#pragma once

#include <memory>
#include <openssl/types.h>
#include <optional>
#include <QByteArray>

/// AES-256-GCM with one key. A box consists of a random 12-byte nonce, the ciphertext, and a 16-byte tag.
class AesGcm
{
public:
    static constexpr qsizetype keySize = 32;

    explicit AesGcm(const QByteArray& key);
    /// Each thread needs its own copy. A copy creates its own nonces, because a nonce must never be used twice.
    AesGcm(const AesGcm& other) : AesGcm(other.m_key) {}

    std::optional<QByteArray> seal(const QByteArray& data);
    /// Returns nothing if the box was encrypted with a different key, or is damaged.
    std::optional<QByteArray> open(const QByteArray& box);

private:
    struct Free
    {
        void operator()(EVP_CIPHER_CTX* context) const;
    };

    const uchar* nextNonce();

    QByteArray m_key;
    std::unique_ptr<EVP_CIPHER_CTX, Free> m_context;
    QByteArray m_nonces;
    qsizetype m_usedNonces = 0;
};
