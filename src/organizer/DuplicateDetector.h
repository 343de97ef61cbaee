#pragma once

#include "base/Task.h"
#include "organizer/DirectoryFileEntry.h"

/// Files with the same content.
struct DuplicateGroup
{
    DirectoryFileEntry canonical;         ///< the oldest file, which stays
    QList<DirectoryFileEntry> duplicates; ///< oldest first
};

namespace DuplicateDetector {
/// The groups, sorted by the path of the file that stays. Large files that start with the same content are compared
/// completely. Empty and unreadable files don't count as duplicates.
Task<QList<DuplicateGroup>> findDuplicates(QList<DirectoryFileEntry> entries, std::stop_token stop = {});

/// Whether nobody would miss the duplicate: it's named after the original ("photo (2).jpg") and in the same folder.
/// With any other pair, one may be a backup, or belong to an album or another program.
bool isClutter(const DirectoryFileEntry& duplicate, const DirectoryFileEntry& original);
} // namespace DuplicateDetector
