#pragma once

#include "base/Task.h"
#include "organizer/DirectoryFileEntry.h"

/// Files with the same content.
struct DuplicateGroup
{
    DirectoryFileEntry canonical;         ///< the oldest, which stays
    QList<DirectoryFileEntry> duplicates; ///< the older ones first
};

namespace DuplicateDetector {
/// The groups, ordered by the path of the file that stays. Large files that begin alike are read whole. Empty and
/// unreadable files are no duplicates.
Task<QList<DuplicateGroup>> findDuplicates(QList<DirectoryFileEntry> entries, std::stop_token stop = {});

/// Whether nobody would miss the duplicate: it is named after the original ("photo (2).jpg") and lies beside it. Of all
/// others either may be the backup, or belong to an album or another program.
bool isClutter(const DirectoryFileEntry& duplicate, const DirectoryFileEntry& original);
} // namespace DuplicateDetector
