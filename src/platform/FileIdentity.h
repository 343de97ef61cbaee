#pragma once

#include <chrono>
#include <optional>
#include <QString>

/// Identifies a file regardless of its name. The inode number alone isn't enough, because ext4 may reuse the number of
/// a deleted file right away.
struct FileIdentity
{
    /// Returns nothing if the file doesn't exist, or if its file system doesn't store creation times.
    static std::optional<FileIdentity> of(const QString& path);

    quint64 inode = 0;
    std::chrono::sys_time<std::chrono::milliseconds> creationTime;

    bool operator==(const FileIdentity&) const = default;
};
