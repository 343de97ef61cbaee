#include "base/Files.h"

#include "base/Log.h"

#include <fcntl.h>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QSaveFile>
#include <QStandardPaths>
#include <unistd.h>

using namespace Qt::StringLiterals;

FileError::FileError(Kind kind, const QString& path, const QString& reason)
    : Error(u"%1: %2"_s.arg(QFileInfo(path).fileName(), reason)), kind(kind), reason(reason)
{
}

namespace {
constexpr auto damagedSuffix = ".damaged"_L1;
constexpr int maxNumber = 99;

[[noreturn]] void fail(const QString& path, int error)
{
    const auto kind = error == ENOENT   ? FileError::Kind::notFound
                      : error == EEXIST ? FileError::Kind::exists
                                        : FileError::Kind::failed;
    throw FileError(kind, path, qt_error_string(error));
}

[[noreturn]] void fail(const QFileDevice& file)
{
    if (::access(QFile::encodeName(file.fileName()), F_OK) != 0 && errno == ENOENT)
        fail(file.fileName(), ENOENT);
    throw FileError(FileError::Kind::failed, file.fileName(), file.errorString());
}

/// QSaveFile treats an incomplete write as a success, and its `commit` ignores errors when flushing or syncing.
class CheckedSaveFile : public QSaveFile
{
public:
    using QSaveFile::QSaveFile;

    /// Replaces the old file, or throws.
    void finish()
    {
        // EINVAL means that this file system can't sync.
        if (!m_error && (!flush() || (::fsync(handle()) != 0 && errno != EINVAL)))
            m_error = errno;
        if (m_error)
            fail(fileName(), *m_error);
        if (!commit())
            throw ::FileError(::FileError::Kind::failed, fileName(), errorString());
    }

private:
    qint64 writeData(const char* data, qint64 size) override
    {
        const qint64 written = QSaveFile::writeData(data, size);
        if (written != size && !m_error)
            m_error = errno;
        return written;
    }

    std::optional<int> m_error;
};

void createFolderOf(const QString& path)
{
    const QString folder = QFileInfo(path).absolutePath();
    if (!QDir().mkpath(folder))
        throw FileError(FileError::Kind::failed, folder, qt_error_string(errno));
}

bool isPathTaken(const QString& path)
{
    const QFileInfo info(path);
    return info.exists() || info.isSymLink();
}

/// Returns the path itself if the number is 1.
QString numbered(const QString& path, int number, QChar separator)
{
    if (number == 1)
        return path;
    const QFileInfo info(path);
    const QString name = info.fileName();
    const qsizetype dot = name.lastIndexOf(u'.');
    const qsizetype stem = dot > 0 ? dot : name.size();
    return info.dir().filePath(name.first(stem) + separator + QString::number(number) + name.sliced(stem));
}

/// Returns the path without links, even if its last part doesn't exist yet. Empty if a link's target doesn't exist,
/// because writing to the link would create a file there.
QString resolved(const QString& path)
{
    const QFileInfo info(path);
    if (info.exists())
        return info.canonicalFilePath();
    if (info.isSymLink())
        return {};
    const QString folder = resolved(info.path());
    return folder.isEmpty() ? folder : QDir(folder).filePath(info.fileName());
}

/// Moves a file to another file system. Only deletes the source once its copy is safely stored.
void copyAndRemove(const QString& from, const QString& to)
{
    QFile source(from);
    if (!source.open(QFile::ReadOnly))
        fail(source);
    const QDateTime modified = source.fileTime(QFile::FileModificationTime);
    QFile copy(to);
    if (!copy.open(QFile::WriteOnly | QFile::NewOnly, source.permissions())) {
        if (isPathTaken(to))
            fail(to, EEXIST);
        fail(copy);
    }

    QByteArray part;
    do {
        part = source.read(1 << 20);
    } while (!part.isEmpty() && copy.write(part) == part.size());
    // A disk that is full may accept part of the data without an error. Only the next write gives the reason.
    if (!part.isEmpty())
        copy.write(part);
    const bool isStored = part.isEmpty() && source.error() == QFile::NoError && copy.flush() &&
                          copy.setFileTime(modified, QFile::FileModificationTime) && ::fsync(copy.handle()) == 0;
    if (!isStored || ::unlink(QFile::encodeName(from)) != 0) {
        const int error = errno; // QFile doesn't have a reason for an incomplete write or a failed sync
        copy.remove();
        fail(from, error);
    }
}

/// File managers expect percent-encoding in the old path, but Qt 6.4 doesn't add it. "a%20b.pdf" would be restored as
/// "a b.pdf".
void escapePathInTrashInfo(const QFileInfo& trashed, const QString& oldPath)
{
    const QString infoPath = u"%1/../info/%2.trashinfo"_s.arg(trashed.path(), trashed.fileName());
    try {
        QByteArray info = readFile(infoPath);
        const qsizetype begin = info.indexOf("Path=") + 5;
        const QByteArray recordedPath = info.mid(begin, info.lastIndexOf("\nDeletionDate=") - begin);
        // On other volumes, the path is relative to the volume's root.
        if (const QByteArray escaped = recordedPath.toPercentEncoding("/");
            escaped != recordedPath && oldPath.toUtf8().endsWith(recordedPath))
            writeFile(infoPath, info.replace(begin, recordedPath.size(), escaped));
    } catch (const FileError& error) {
        logLine(u"Failed to correct a path in the trash: "_s + error.message()); // the file is in the trash anyway
    }
}
} // namespace

QByteArray readFile(const QString& path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        fail(file);
    const QByteArray content = file.readAll();
    if (file.error() != QFile::NoError)
        fail(file);
    return content;
}

std::optional<QByteArray> readFileIfPresent(const QString& path)
{
    try {
        return readFile(path);
    } catch (const FileError& error) {
        if (error.kind != FileError::Kind::notFound)
            throw;
        return {};
    }
}

QByteArray readFileIfPossible(const QString& path)
{
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

void writeFile(const QString& path, const QByteArray& content, std::optional<QFileDevice::Permissions> permissions)
{
    writeFileStreamed(path, [&content](QIODevice& file) { file.write(content); }, permissions);
}

void writeFileStreamed(const QString& path, const std::function<void(QIODevice&)>& write,
                       std::optional<QFileDevice::Permissions> permissions)
{
    createFolderOf(path);
    CheckedSaveFile file(path);
    if (!file.open(QFile::WriteOnly) || (permissions && !file.setPermissions(*permissions)))
        throw FileError(FileError::Kind::failed, path, file.errorString());
    write(file);
    file.finish();
}

std::optional<QString> insideFolder(const QString& root, const QString& path)
{
    if (path.contains(QChar::Null))
        return {};
    const QString joined = QDir::cleanPath(QDir(root).absoluteFilePath(path));
    const QString folder = resolved(QDir(root).absolutePath());
    if (folder.isEmpty() || !resolved(joined).startsWith(folder + u'/'))
        return {};
    return joined;
}

QString expandHome(const QString& path)
{
    return path.startsWith(u"~/") ? QDir::homePath() + path.sliced(1) : path;
}

void moveFile(const QString& from, const QString& to)
{
    createFolderOf(to);
    const QByteArray source = QFile::encodeName(from);
    const QByteArray target = QFile::encodeName(to);
    if (::renameat2(AT_FDCWD, source, AT_FDCWD, target, RENAME_NOREPLACE) == 0)
        return;
    // Some network file systems don't support RENAME_NOREPLACE. Creating a hard link doesn't replace anything, either.
    if (errno == EINVAL && ::link(source, target) == 0) {
        if (::unlink(source) == 0)
            return;
        const int error = errno;
        ::unlink(target);
        fail(from, error);
    }
    if (errno != EXDEV)
        fail(errno == EEXIST ? to : from, errno);
    copyAndRemove(from, to);
}

std::optional<QString> freePath(const QString& path, QChar separator)
{
    for (int number = 1; number <= maxNumber; ++number) {
        if (const QString candidate = numbered(path, number, separator); !isPathTaken(candidate))
            return candidate;
    }
    return {};
}

QString moveToFreePath(const QString& from, const QString& to, QChar separator)
{
    // Check this first, because `moveFile` creates missing folders even if the file is gone.
    if (::access(QFile::encodeName(from), F_OK) != 0)
        fail(from, errno);
    for (int number = 1;; ++number) {
        const QString candidate = numbered(to, number, separator);
        try {
            if (candidate != from)
                moveFile(from, candidate);
            return candidate;
        } catch (const FileError& error) {
            if (error.kind != FileError::Kind::exists || number == maxNumber)
                throw;
        }
    }
}

void moveToTrash(const QString& path)
{
    // If this folder doesn't exist, Qt moves the file to ./files and reports success.
    createFolderOf(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + u"/Trash"_s);
    QFile file(path);
    if (!file.moveToTrash())
        fail(file);
    escapePathInTrashInfo(QFileInfo(file.fileName()), QFileInfo(path).absoluteFilePath());
}

QString setAsidePath(const QString& path)
{
    return path + damagedSuffix;
}

void setAside(const QString& path)
{
    const QString target = moveToFreePath(path, setAsidePath(path));
    logLine(u"Set a damaged file aside as %1"_s.arg(QFileInfo(target).fileName()));
}

bool wasSetAside(const QString& path)
{
    return isPathTaken(setAsidePath(path));
}
