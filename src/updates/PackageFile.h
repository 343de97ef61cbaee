#pragma once

#include "base/OpenSSL.h"

#include <openssl/evp.h>
#include <QSaveFile>

/// A file that is hashed as it is written, and gets its name only with `commit`. Failures are FileErrors.
class PackageFile
{
public:
    /// Creates a missing folder. Refuses to replace anything but a plain file.
    explicit PackageFile(const QString& path);

    void append(const QByteArray& bytes);
    /// SHA-256 in lower-case hexadecimal digits. Once, after the last `append`.
    QByteArray hash();
    void commit();

private:
    void require(bool hasSucceeded) const;

    QSaveFile m_file;
    OpenSSL::Owned<EVP_MD_CTX, EVP_MD_CTX_free> m_hash{EVP_MD_CTX_new()}; ///< several times as fast as Qt's
};
