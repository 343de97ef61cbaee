#pragma once

#include "base/Task.h"
#include "organizer/DirectoryFileEntry.h"

struct DirectoryScan
{
    QList<DirectoryFileEntry> entries; ///< each folder's in the order of their names
    QStringList subfolders;            ///< those directly in the folder that were entered
    int undecodableNames = 0;          ///< files and folders passed over because their names are no UTF-8
    int filesInUse = 0;                ///< passed over, since they are open, being downloaded or changed just now
};

namespace DirectoryOrganizerScanner {
/// Describes the regular files at any depth. Follows no link, and enters nothing hidden, no package, no program, no
/// repository, no project and no folder of dependencies or build output. Throws a FileError when the folder itself
/// can't be read; after a stop the result is incomplete.
Task<DirectoryScan> scan(QString directory, std::stop_token stop = {});
} // namespace DirectoryOrganizerScanner
