#pragma once

#include "base/Task.h"
#include "organizer/OrganizerOperation.h"

#include <functional>
#include <QMap>

struct ExecutorResult
{
    int moved = 0;
    int renamed = 0;
    int trashed = 0;
    int failed = 0;
    QStringList failedNames = {};
    QMap<QString, int> causes = {};        ///< of the failures, and how often each came
    QHash<QString, QString> newPaths = {}; ///< by the old ones; of a trashed file that of its original

    /// "3 files moved, 1 failed.", and below it the most frequent cause and the names of what failed.
    QString summary() const;

    bool operator==(const ExecutorResult&) const = default;
};

namespace DirectoryOrganizerExecutor {
/// Carries out one operation after the other, and removes the folders that they emptied. No file is replaced (a taken
/// name gets a number, be it a folder's) and none moves out of the folder, except to the trash, where a file goes only
/// while it still equals its original. A failure is counted and ends nothing; a stop ends the work after the file in
/// hand. `onProgress` is told each file's name before its turn.
Task<ExecutorResult> execute(QList<OrganizerOperation> operations, QString rootDirectory,
                             std::function<void(const QString& fileName)> onProgress, std::stop_token stop = {});
} // namespace DirectoryOrganizerExecutor
