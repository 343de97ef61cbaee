#include "knowledge/RAGFileProcessor.h"

#include "base/TextFiles.h"
#include "knowledge/RAGError.h"

#include <algorithm>
#include <QCryptographicHash>
#include <QDir>
#include <QStorageInfo>
#include <unistd.h>

using Kind = RAGError::Kind;

namespace {

constexpr qint64 maxFileSize = 100'000'000;

// The folders of tools, which are skipped like hidden ones.
constexpr QStringView skipDirectories[] = {u"node_modules", u"vendor",      u"Pods",       u"build",  u"dist", u"out",
                                           u"__pycache__",  u"DerivedData", u"xcuserdata", u"target", u"bin",  u"obj"};
// Other package managers' lock files don't have the extension of a text file.
constexpr QStringView skippedFile = u"package-lock.json";

/// Only reports a path as missing if it's really gone. In a closed folder or on a failing disk, it may still exist.
void requireAccess(const QString& path, int mode)
{
    if (::access(QFile::encodeName(path).constData(), mode) != 0)
        throw RAGError(errno == ENOENT || errno == ENOTDIR ? Kind::fileNotFound : Kind::permissionDenied, path);
}

RAGFileProcessor::TextFile textFile(const QFileInfo& file)
{
    // Use the time of the last metadata change. Unlike the modification time, it can't be preserved when a file is
    // copied or replaced.
    return {file.filePath(), file.metadataChangeTime().toMSecsSinceEpoch()};
}

void discoverFilesInDirectory(const QString& folder, RAGFileProcessor::SourceFiles& files, const std::stop_token& stop)
{
    for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot, QDir::Name)) {
        if (stop.stop_requested())
            return;
        const QString name = entry.fileName();
        if (!entry.isDir()) {
            if (!TextFiles::hasTextExtension(name))
                ++files.otherFileCount;
            else if (name != skippedFile)
                files.textFiles.append(textFile(entry));
        } else if (!entry.isSymLink() && std::ranges::count(skipDirectories, QStringView(name)) == 0) {
            discoverFilesInDirectory(entry.filePath(), files, stop);
        }
    }
}

QString fingerprintOf(const QList<RAGFileProcessor::TextFile>& files)
{
    QCryptographicHash hash(QCryptographicHash::Sha1);
    for (const auto& [path, changed] : files)
        hash.addData((path + QString::number(changed)).toUtf8());
    return QString::fromLatin1(hash.result().toHex());
}

} // namespace

RAGFileProcessor::SourceFiles RAGFileProcessor::discoverFiles(const QString& path, std::stop_token stop)
{
    requireAccess(path, F_OK);
    SourceFiles files{.mountPoint = QStorageInfo(path).rootPath()};
    if (const QFileInfo file(path); !file.isDir()) {
        if (!TextFiles::hasTextExtension(path))
            throw RAGError(Kind::unsupportedFileType, file.suffix());
        files.textFiles = {textFile(file)};
    } else {
        requireAccess(path, R_OK | X_OK);
        discoverFilesInDirectory(path, files, stop);
    }
    files.fingerprint = fingerprintOf(files.textFiles);
    return files;
}

QString RAGFileProcessor::fingerprint(const QString& path)
try {
    return discoverFiles(path).fingerprint;
} catch (const RAGError&) {
    return {};
}

bool RAGFileProcessor::isMounted(const QString& mountPoint)
{
    const QStorageInfo volume(mountPoint);
    return volume.isValid() && volume.rootPath() == mountPoint; // a missing folder may count as its own root
}

QString RAGFileProcessor::readFile(const QString& path)
{
    const RAGError noText(Kind::unsupportedFileType, qtTrId("rag.error.encoding"));
    requireAccess(path, R_OK);
    const QFileInfo info(path);
    // Only read regular files, because reading from a pipe or a device may never end.
    if (!info.isFile())
        throw noText;
    if (info.size() > maxFileSize)
        throw RAGError(Kind::fileTooLarge, path);

    QFile file(path);
    const QByteArray bytes = file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    if (file.error() != QFile::NoError)
        throw RAGError(Kind::permissionDenied, path);
    const std::optional<QString> text = TextFiles::decoded(bytes);
    if (!text)
        throw noText;
    return *text;
}
