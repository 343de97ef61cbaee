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
} // namespace DuplicateDetector
