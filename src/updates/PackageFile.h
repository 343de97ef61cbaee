#pragma once

#include "base/OpenSSL.h"

#include <openssl/evp.h>
#include <QSaveFile>

/// Hashes a file while writing it. The file appears under its name only after `commit`. Throws a FileError on failure.
class PackageFile
{
public:
    /// Creates the folder if it's missing. Refuses to replace anything but a regular file.
    explicit PackageFile(const QString& path);

    void append(const QByteArray& bytes);
    /// SHA-256 in lowercase hexadecimal. Call it once, after the last `append`.
    QByteArray hash();
    void commit();

private:
    void throwUnless(bool hasSucceeded) const;

    QSaveFile m_file;
    OpenSSL::Owned<EVP_MD_CTX, EVP_MD_CTX_free> m_hash{EVP_MD_CTX_new()}; ///< several times as fast as Qt's
};
