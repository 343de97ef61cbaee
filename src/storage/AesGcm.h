#pragma once

#include <memory>
#include <openssl/types.h>
#include <optional>
#include <QByteArray>

/// AES-256-GCM under one key. A box is a random nonce of 12 bytes, the ciphertext and a tag of 16 bytes.
class AesGcm
{
public:
    static constexpr qsizetype keySize = 32;

    explicit AesGcm(const QByteArray& key);
    /// Each thread needs a copy of its own. A copy draws its own nonces: no two boxes may share one.
    AesGcm(const AesGcm& other) : AesGcm(other.m_key) {}

    std::optional<QByteArray> seal(const QByteArray& data);
    /// Nothing when the box was sealed under another key or is damaged.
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
