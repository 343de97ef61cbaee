#include "updates/PackageFile.h"

#include "base/Files.h"

#include <QDir>

PackageFile::PackageFile(const QString& path) : m_file(path)
{
    // Refuse links, because QSaveFile would write to the file that a link points to.
    const QFileInfo existingFile(path);
    if (existingFile.isSymLink() || (existingFile.exists() && !existingFile.isFile()))
        throw FileError(FileError::Kind::exists, path, qtTrId("update.error.nameTaken"));
    QDir().mkpath(existingFile.path());
    // Unbuffered, because `commit` ignores an error in its last flush.
    throwUnless(m_file.open(QFile::WriteOnly | QFile::Unbuffered));
    EVP_DigestInit(m_hash.get(), EVP_sha256());
}

void PackageFile::append(const QByteArray& bytes)
{
    EVP_DigestUpdate(m_hash.get(), bytes.constData(), size_t(bytes.size()));
    // If the disk gets full, a write saves only part of the data and reports no error. Only the next write fails.
    for (QByteArrayView rest = bytes; !rest.isEmpty();) {
        const qint64 writtenBytes = m_file.write(rest.data(), rest.size());
        throwUnless(writtenBytes > 0);
        rest = rest.sliced(writtenBytes);
    }
}

QByteArray PackageFile::hash()
{
    QByteArray digest(32, 0);
    EVP_DigestFinal(m_hash.get(), OpenSSL::writableBytes(digest), nullptr);
    return digest.toHex();
}

void PackageFile::commit()
{
    throwUnless(m_file.commit());
}

void PackageFile::throwUnless(bool hasSucceeded) const
{
    if (!hasSucceeded)
        throw FileError(FileError::Kind::failed, m_file.fileName(), m_file.errorString());
}
