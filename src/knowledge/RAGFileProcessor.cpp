#include "knowledge/RAGFileProcessor.h"

#include "base/TextFiles.h"
#include "knowledge/RAGError.h"

#include <algorithm>
#include <QDir>
#include <unistd.h>

using Kind = RAGError::Kind;

namespace {

constexpr qint64 largestFile = 100'000'000;

// Hidden names are skipped as well.
constexpr QStringView skipDirectories[] = {u"node_modules", u"vendor",      u"Pods",       u"build",  u"dist", u"out",
                                           u"__pycache__",  u"DerivedData", u"xcuserdata", u"target", u"bin",  u"obj"};
// The lock files of other package managers have no extension of a text file.
constexpr QStringView skippedFile = u"package-lock.json";

/// A path behind a closed folder or on a failing disk may still be there, and isn't reported as gone.
void requireAccess(const QString& path, int mode)
{
    if (::access(QFile::encodeName(path).constData(), mode) != 0)
        throw RAGError(errno == ENOENT || errno == ENOTDIR ? Kind::fileNotFound : Kind::permissionDenied, path);
}

void discoverFilesInDirectory(const QString& folder, RAGFileProcessor::SourceFiles& files, const std::stop_token& stop)
{
    for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::NoDotAndDotDot, QDir::Name)) {
        if (stop.stop_requested())
            return;
        const QString name = entry.fileName();
        if (!entry.isDir()) {
            if (!TextFiles::hasTextExtension(name))
                ++files.others;
            else if (name != skippedFile)
                files.texts.append(entry.filePath());
        } else if (!entry.isSymLink() && std::ranges::count(skipDirectories, QStringView(name)) == 0) {
            discoverFilesInDirectory(entry.filePath(), files, stop);
        }
    }
}

} // namespace

RAGFileProcessor::SourceFiles RAGFileProcessor::discoverFiles(const QString& path, std::stop_token stop)
{
    requireAccess(path, F_OK);
    if (const QFileInfo file(path); !file.isDir()) {
        if (!TextFiles::hasTextExtension(path))
            throw RAGError(Kind::unsupportedFileType, file.suffix());
        return {{path}};
    }
    requireAccess(path, R_OK | X_OK);
    SourceFiles files;
    discoverFilesInDirectory(path, files, stop);
    return files;
}

QString RAGFileProcessor::readFile(const QString& path)
{
    const RAGError noText(Kind::unsupportedFileType, qtTrId("rag.error.encoding"));
    requireAccess(path, R_OK);
    const QFileInfo info(path);
    // Opening a pipe or a device may never end.
    if (!info.isFile())
        throw noText;
    if (info.size() > largestFile)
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
