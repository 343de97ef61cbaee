/*
 * Hashes the start of a file in 64 KiB blocks, so that memory use doesn't grow with `bytes`. The
 * stop is checked once per block.
 */
#include "base/FileHash.h"

#include "base/OpenSSL.h"

#include <array>
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <QFile>

// Uses OpenSSL, because QCryptographicHash is several times slower: it doesn't use the processor's SHA instructions.
QByteArray fileHash(const QString& path, qint64 bytes, std::stop_token stop)
{
    QFile file(path);
    const OpenSSL::Owned<EVP_MD_CTX, EVP_MD_CTX_free> hash(EVP_MD_CTX_new());
    if (!file.open(QFile::ReadOnly | QFile::Unbuffered) || !hash || !EVP_DigestInit(hash.get(), EVP_sha256()))
        return {};

    std::array<char, 1 << 16> block;
    while (bytes > 0) {
        const qint64 size = file.read(block.data(), std::min<qint64>(bytes, block.size()));
        // A file that is shorter than `bytes` reaches size 0 here and gives an empty result, not
        // the hash of what was there. If `bytes` is 0, the loop never runs, and the result is the
        // hash of empty input.
        if (size <= 0 || stop.stop_requested() || !EVP_DigestUpdate(hash.get(), block.data(), size))
            return {};
        bytes -= size;
    }
    QByteArray digest(SHA256_DIGEST_LENGTH, Qt::Uninitialized);
    return EVP_DigestFinal(hash.get(), OpenSSL::writableBytes(digest), nullptr) ? digest.toHex() : QByteArray();
}
