#include "organizer/DirectoryOrganizerExecutor.h"

#include "base/EnumTable.h"
#include "base/FileHash.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"

#include <QDir>
#include <QSet>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {
struct Counter
{
    int ExecutorResult::* count;
    const char* text;
};

constexpr Counter counters[] = {
    {&ExecutorResult::moved, QT_TRID_NOOP("directoryOrganizer.filesMoved")},
    {&ExecutorResult::renamed, QT_TRID_NOOP("directoryOrganizer.filesRenamed")},
    {&ExecutorResult::trashed, QT_TRID_NOOP("directoryOrganizer.duplicatesTrashed")},
    {&ExecutorResult::failed, QT_TRID_NOOP("directoryOrganizer.failed")},
};

constexpr auto successCounters = enumTable<OrganizerOperation::Kind, int ExecutorResult::*>({
    {OrganizerOperation::Kind::move, &ExecutorResult::moved},
    {OrganizerOperation::Kind::rename, &ExecutorResult::renamed},
    {OrganizerOperation::Kind::trash, &ExecutorResult::trashed},
});

QString folderOf(const QString& path)
{
    return QFileInfo(QDir::cleanPath(path)).path();
}

/// Throws if the path leads out of the root. Resolves only the folder: a link with the file's own name just means that
/// the name is taken.
void requireInside(const QString& root, const QString& path)
{
    if (const QString folder = folderOf(path); folder != root && !insideFolder(root, folder))
        throw Error(qtTrId("directoryOrganizer.leadsOut"));
}

/// Compares a duplicate with its original again, because either may have been edited or deleted since the scan.
void trashIfStillDuplicate(const OrganizerOperation& operation, std::stop_token stop)
{
    const auto hashOf = [&stop](const QString& path) { return fileHash(path, QFileInfo(path).size(), stop); };
    if (const QByteArray hash = hashOf(operation.source); hash.isEmpty() || hash != hashOf(operation.original))
        throw Error(qtTrId("directoryOrganizer.noDuplicateNow"));
    moveToTrash(operation.source);
}

struct Outcome
{
    QString newPath; ///< where the file is now, or for a duplicate, where its original is
    std::optional<QString> failure = {};
};

Outcome perform(const OrganizerOperation& operation, const QString& root, std::stop_token stop)
{
    try {
        // Check again, because the preview may have been open for hours.
        requireInside(root, operation.source);
        if (!QFileInfo(operation.source).isFile())
            throw Error(qtTrId("directoryOrganizer.gone"));
        if (operation.kind == OrganizerOperation::Kind::trash) {
            trashIfStillDuplicate(operation, stop);
            return {operation.original};
        }
        requireInside(root, operation.destination);
        return {moveToFreePath(operation.source, operation.destination, u'-')};
    } catch (const Error& error) {
        const auto* fileError = dynamic_cast<const FileError*>(&error);
        const QString reason = fileError ? fileError->reason : error.message();
        logLine(u"Failed to change %1: %2"_s.arg(QFileInfo(operation.source).fileName(), reason));
        return {{}, reason};
    }
}

/// Follows a path through several moves: after one file has left a path, another may have taken it.
QHash<QString, QString> newPathsAfter(const QList<std::pair<QString, QString>>& moves)
{
    QHash<QString, QString> newPaths;
    for (const auto& [from, to] : moves | std::views::reverse)
        newPaths.insert(from, newPaths.value(to, to));
    return newPaths;
}

/// Removes the folders that are empty, and the folders above them if nothing else was in them.
void removeEmptyDirectories(const QSet<QString>& folders, const QString& root)
{
    for (QString folder : folders) {
        while (folder != root && QDir().rmdir(folder)) {
            logLine(u"[DirectoryOrganizerExecutor] Removed empty directory: "_s + QFileInfo(folder).fileName());
            folder = folderOf(folder);
        }
    }
}
} // namespace

QString ExecutorResult::summary() const
{
    QStringList pieces;
    for (const auto& [count, text] : counters) {
        if (this->*count > 0)
            pieces << qtTrId(text, this->*count);
    }
    if (pieces.isEmpty())
        return qtTrId("directoryOrganizer.noChangesMade");
    const QString counts = pieces.join(u", "_s) + u'.';
    if (causes.isEmpty())
        return counts;
    return QStringList{counts, qtTrId("directoryOrganizer.mainCause").arg(std::ranges::max_element(causes).key()),
                       qtTrId("directoryOrganizer.failedNames").arg(shortened(failedNames.join(u", "_s), 600))}
        .join(u"\n\n"_s);
}

Task<ExecutorResult> DirectoryOrganizerExecutor::execute(QList<OrganizerOperation> operations, QString rootDirectory,
                                                         std::function<void(const QString&)> onProgress,
                                                         std::stop_token stop)
{
    const QString root = QDir::cleanPath(rootDirectory);
    ExecutorResult result;
    QSet<QString> vacatedFolders;
    QList<std::pair<QString, QString>> moves;
    for (const OrganizerOperation& operation : std::as_const(operations)) {
        if (stop.stop_requested())
            break;
        onProgress(QFileInfo(operation.source).fileName());
        const auto [newPath, failure] = co_await onWorker(std::bind_front(perform, operation, root, stop));
        if (!failure) {
            ++(result.*successCounters[int(operation.kind)]);
            vacatedFolders << folderOf(operation.source);
            moves.emplaceBack(operation.source, newPath);
        } else if (!stop.stop_requested()) { // a stop ends a comparison, too; that isn't a failure
            ++result.failed;
            result.failedNames << QFileInfo(operation.source).fileName();
            ++result.causes[*failure];
        }
    }
    co_await onWorker(std::bind_front(removeEmptyDirectories, vacatedFolders, root));
    result.newPaths = newPathsAfter(moves);
    co_return result;
}
