/*
 * Remembers the files that a run has created, by path and SHA-256 digest, so that a cleanup
 * removes only files with known content. `putBack` undoes renames and corrects the tracked paths
 * to match.
 */
#include "wizard/run/CreatedFiles.h"

#include "base/Files.h"
#include "base/Log.h"

#include <QCryptographicHash>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
constexpr auto algorithm = QCryptographicHash::Sha256;

/// Returns nothing for a link, or for anything else that isn't a readable regular file.
std::optional<QByteArray> digestOf(const QString& path)
{
    const QFileInfo entry(path);
    QFile file(path);
    QCryptographicHash hash(algorithm);
    // `isFile` is also true for a link to a file, so links need their own check.
    if (entry.isSymLink() || !entry.isFile() || !file.open(QIODevice::ReadOnly) || !hash.addData(&file))
        return {};
    return hash.result();
}
} // namespace

void CreatedFiles::track(const QString& path)
{
    if (const std::optional<QByteArray> digest = digestOf(path)) {
        m_paths << path;
        m_digests << *digest;
    }
}

void CreatedFiles::trackContent(const QByteArray& content)
{
    // Adds no path: a tracked file with this content also counts as unchanged.
    m_digests << QCryptographicHash::hash(content, algorithm);
}

void CreatedFiles::removeUnchanged()
{
    for (const QString& path : std::as_const(m_paths)) {
        const std::optional<QByteArray> digest = digestOf(path);
        // Any known digest will do, not just the one recorded for this path. A file that is
        // missing or has other content is left alone.
        if (QFile file(path); digest && m_digests.contains(*digest) && !file.remove())
            logLine(u"⚠️ [CodeGeneration] Could not remove %1: %2"_s.arg(path, file.errorString()));
    }
    *this = {};
}

void CreatedFiles::putBack(const QMap<QString, QString>& renamedFiles)
{
    for (const auto& [originalPath, currentPath] : renamedFiles.asKeyValueRange()) {
        if (!QFileInfo::exists(currentPath))
            continue;
        try {
            // If the original path is taken, its file moves aside first. With the user's file at
            // `b` and another at `a`, `a` goes to the temporary path, `b` to `a`, and the
            // temporary file to `b`.
            const QString temporaryPath = freePath(originalPath).value_or(currentPath);
            if (temporaryPath != originalPath)
                moveFile(originalPath, temporaryPath);
            moveFile(currentPath, originalPath);
            if (temporaryPath != originalPath)
                moveFile(temporaryPath, currentPath);
            m_paths.removeOne(originalPath); // it's the user's file again, whatever it contains
            m_paths << currentPath;
        } catch (const FileError& error) {
            // Logged inside the loop, so the remaining files still get their turn.
            logLine(u"⚠️ Could not put a file back: "_s + error.message());
        }
    }
}
