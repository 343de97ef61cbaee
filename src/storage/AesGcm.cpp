/*
 * Encrypts and authenticates data with AES-256-GCM. The constructor puts the cipher and key into
 * an OpenSSL context once, and `seal` and `open` then only set the nonce and the direction for
 * each message. Both change that shared context, so calls on one object must not overlap. `seal`
 * takes its nonces from a buffer of random bytes that `nextNonce` refills.
 */
#include "storage/AesGcm.h"

#include "base/OpenSSL.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

using namespace OpenSSL;

namespace {
constexpr int nonceSize = 12;
constexpr int tagSize = 16;
} // namespace

void AesGcm::Free::operator()(EVP_CIPHER_CTX* context) const
{
    EVP_CIPHER_CTX_free(context);
}

AesGcm::AesGcm(const QByteArray& key) : m_key(key), m_context(EVP_CIPHER_CTX_new())
{
    Q_ASSERT(key.size() == keySize);
    // The nonce is still missing here. The direction is only a placeholder, because each message
    // sets its own.
    EVP_CipherInit_ex(m_context.get(), EVP_aes_256_gcm(), nullptr, bytes(m_key), nullptr, 1);
}

std::optional<QByteArray> AesGcm::seal(const QByteArray& data)
{
    const uchar* const nonce = nextNonce();
    // OpenSSL takes lengths as `int`. The limit applies to the whole box, so `open` accepts the
    // size of whatever was sealed.
    if (!nonce || data.size() > std::numeric_limits<int>::max() - nonceSize - tagSize)
        return {};
    QByteArray box(nonceSize + data.size() + tagSize, Qt::Uninitialized);
    std::copy_n(nonce, nonceSize, writableBytes(box));
    uchar* const ciphertext = writableBytes(box) + nonceSize;
    int length = 0;
    EVP_CIPHER_CTX* const context = m_context.get();
    // GCM doesn't pad, so the ciphertext is as long as the data. The tag can only be fetched after
    // the final step.
    if (!EVP_CipherInit_ex(context, nullptr, nullptr, nullptr, nonce, 1) ||
        !EVP_CipherUpdate(context, ciphertext, &length, bytes(data), int(data.size())) ||
        !EVP_CipherFinal_ex(context, ciphertext + length, &length) ||
        !EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_AEAD_GET_TAG, tagSize, ciphertext + data.size()))
        return {};
    return box;
}

std::optional<QByteArray> AesGcm::open(const QByteArray& box)
{
    // Negative if the box is shorter than 28 bytes. A box of exactly 28 bytes contains empty data.
    const qsizetype size = box.size() - nonceSize - tagSize;
    if (size < 0 || box.size() > std::numeric_limits<int>::max())
        return {};
    QByteArray data(size, Qt::Uninitialized);
    const uchar* const ciphertext = bytes(box) + nonceSize;
    int length = 0;
    EVP_CIPHER_CTX* const context = m_context.get();
    // The final step compares the tags, so the expected tag must be set before it. `data` already
    // contains decrypted bytes by then, but they are only returned if the tags match.
    if (!EVP_CipherInit_ex(context, nullptr, nullptr, nullptr, bytes(box), 0) ||
        !EVP_CipherUpdate(context, writableBytes(data), &length, ciphertext, int(size)) ||
        !EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_AEAD_SET_TAG, tagSize, const_cast<uchar*>(ciphertext + size)) ||
        !EVP_CipherFinal_ex(context, writableBytes(data) + length, &length))
        return {};
    return data;
}

/// Gets random bytes for many nonces at once, because a call for each one would take longer than encrypting 1 KB.
const uchar* AesGcm::nextNonce()
{
    constexpr int noncesPerFetch = 64;
    // Also true on the first call, when both sides are 0. After 64 nonces, both are 768.
    if (m_usedNonces * nonceSize == m_nonces.size()) {
        m_nonces.resize(noncesPerFetch * nonceSize);
        m_usedNonces = 0;
        if (RAND_bytes(writableBytes(m_nonces), int(m_nonces.size())) != 1) {
            // An empty buffer makes the next call try again instead of handing out bytes that
            // aren't random.
            m_nonces.clear();
            return nullptr;
        }
    }
    return bytes(m_nonces) + nonceSize * m_usedNonces++;
}
