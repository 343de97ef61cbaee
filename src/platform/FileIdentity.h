#pragma once

#include <chrono>
#include <optional>
#include <QString>

/// Tells a file from every other, under whatever name. Its number alone doesn't: ext4 gives that of a deleted file to
/// the next one at once.
struct FileIdentity
{
    /// Nothing when there is no such file, or its file system keeps no birth times.
    static std::optional<FileIdentity> of(const QString& path);

    quint64 number = 0;
    std::chrono::sys_time<std::chrono::milliseconds> birth;

    bool operator==(const FileIdentity&) const = default;
};
