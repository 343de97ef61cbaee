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
    QMap<QString, int> causes = {};        ///< the reasons for the failures, with how often each occurred
    QHash<QString, QString> newPaths = {}; ///< by old path; for a trashed duplicate, it's the original's path

    /// The result for the user: "3 files moved, 1 failed." Below that are the most frequent reason and the names of the
    /// files that failed.
    QString summary() const;

    bool operator==(const ExecutorResult&) const = default;
};

namespace DirectoryOrganizerExecutor {
/// Performs the operations one by one, and removes folders that become empty. Never replaces a file: if a name is
/// taken, the moved file gets a number. Nothing leaves the folder except duplicates, which go to the
/// trash if they're still identical to the original. Failures are counted, and the other operations continue. A stop
/// takes effect after the current file. `onProgress` gets each file's name before its turn.
Task<ExecutorResult> execute(QList<OrganizerOperation> operations, QString rootDirectory,
                             std::function<void(const QString& fileName)> onProgress, std::stop_token stop = {});
} // namespace DirectoryOrganizerExecutor
