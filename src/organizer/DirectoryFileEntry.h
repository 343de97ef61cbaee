#pragma once

#include <chrono>
#include <optional>
#include <QString>

/// A regular file in the folder that is being organized.
struct DirectoryFileEntry
{
    using Time = std::chrono::sys_time<std::chrono::nanoseconds>;

    QString url = {};          ///< the absolute path
    QString relativePath = {}; ///< relative to the folder
    qint64 sizeBytes = 0;
    /// When the file was created or last modified, whichever is earlier, because copying, downloading, or restoring a
    /// file gives it a new creation time. In whole seconds, because some programs drop the fractions when they copy.
    std::chrono::sys_seconds createdDate = {};
    Time birthDate = {};        ///< when this file was created, to tell an original from its copies
    QString fileExtension = {}; ///< in lowercase, without the dot
    QByteArray sha256Hash = {}; ///< hexadecimal; empty if the file can't be read
    bool isPartialHash = false; ///< covers only the beginning of a large file
    bool isScreenshot = false;
    std::optional<QString> contentPreview = {};
    bool containsSecret = false; ///< anywhere in the text, not just in the preview

    /// Whether the file is directly in the folder, not in a subfolder.
    bool isLoose() const { return !relativePath.contains(u'/'); }
};
