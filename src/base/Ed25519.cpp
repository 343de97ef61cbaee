/*
 * Creates keys, signs and verifies with OpenSSL's EVP functions, importing the raw key anew for
 * each call. Failures while creating or using a private key go through require(), which throws.
 * verify() instead returns false for every failure, including a malformed public key.
 */
#include "base/Ed25519.h"

#include "base/OpenSSL.h"
#include "base/OpenSSLError.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

using namespace OpenSSL;

namespace {
using Key = Owned<EVP_PKEY, EVP_PKEY_free>;
using Context = Owned<EVP_MD_CTX, EVP_MD_CTX_free>;

void require(bool hasSucceeded)
{
    if (!hasSucceeded)
        throw OpenSSLError(QStringLiteral("Can't create or use the signing key."));
}

Key imported(const QByteArray& privateKey)
{
    Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes(privateKey), size_t(privateKey.size())));
    require(key != nullptr);
    return key;
}
} // namespace

QByteArray Ed25519::newPrivateKey()
{
    QByteArray key(keySize, 0);
    // Any 32 random bytes are a valid Ed25519 private key, so nothing has to be checked or
    // adjusted.
    require(RAND_priv_bytes(writableBytes(key), keySize) == 1);
    return key;
}

QByteArray Ed25519::publicKey(const QByteArray& privateKey)
{
    QByteArray key(keySize, 0);
    // OpenSSL reads the buffer's capacity from this variable, then writes the actual length to it.
    size_t size = keySize;
    require(EVP_PKEY_get_raw_public_key(imported(privateKey).get(), writableBytes(key), &size) == 1);
    return key;
}

QByteArray Ed25519::sign(const QByteArray& message, const QByteArray& privateKey)
{
    const Key key = imported(privateKey);
    const Context context(EVP_MD_CTX_new());
    // An Ed25519 signature has 64 bytes, twice the key size.
    size_t size = 2 * keySize;
    QByteArray signature(qsizetype(size), 0);
    // No digest is named, because Ed25519 does its own hashing. It needs the whole message in one
    // call.
    require(EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
            EVP_DigestSign(context.get(), writableBytes(signature), &size, bytes(message), size_t(message.size())) ==
                1);
    return signature;
}

bool Ed25519::verify(const QByteArray& message, const QByteArray& signature, const QByteArray& publicKey)
{
    const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes(publicKey), size_t(publicKey.size())));
    const Context context(EVP_MD_CTX_new());
    // A null key ends the evaluation before it's used. Compare with 1, because OpenSSL may report
    // errors as negative numbers, which would count as true.
    const bool isValid = key && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
                         EVP_DigestVerify(context.get(), bytes(signature), size_t(signature.size()), bytes(message),
                                          size_t(message.size())) == 1;
    // Clear the thread's error queue. An error in it would make the next read from any TLS connection fail.
    ERR_clear_error();
    return isValid;
}
