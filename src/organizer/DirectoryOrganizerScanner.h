#pragma once

#include "base/Task.h"
#include "organizer/DirectoryFileEntry.h"

struct DirectoryScan
{
    QList<DirectoryFileEntry> entries; ///< folder by folder, each sorted by name
    QStringList subfolders;            ///< the top-level ones that were scanned
    int undecodableNames = 0;          ///< files and folders that were skipped because their names aren't valid UTF-8
    int filesInUse = 0;                ///< skipped because they're open, being downloaded, or were changed just now
};

namespace DirectoryOrganizerScanner {
/// Lists the regular files at any depth, except for empty ones. Doesn't follow links, and skips anything hidden,
/// packages, programs, repositories, projects, and folders with dependencies or build output. Throws a FileError if the
/// folder itself can't be read. After a stop, the result is incomplete.
Task<DirectoryScan> scan(QString directory, std::stop_token stop = {});
} // namespace DirectoryOrganizerScanner
