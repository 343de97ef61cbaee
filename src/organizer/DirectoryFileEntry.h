#pragma once

#include <chrono>
#include <optional>
#include <QString>

/// A regular file of the folder that is being organized.
struct DirectoryFileEntry
{
    using Time = std::chrono::sys_time<std::chrono::nanoseconds>;

    QString url = {};          ///< its absolute path
    QString relativePath = {}; ///< below the folder
    qint64 sizeBytes = 0;
    /// The earlier of birth and modification, since every copied, downloaded or restored file is born anew. In whole
    /// seconds, which is all that some programs hand on to a copy.
    std::chrono::sys_seconds createdDate = {};
    Time birthDate = {};
    QString fileExtension = {}; ///< in lower case, without the dot
    QByteArray sha256Hash = {}; ///< hexadecimal; empty when the file can't be read
    bool isPartialHash = false; ///< it covers only the beginning of a large file
    bool isScreenshot = false;
    std::optional<QString> contentPreview = {};
    bool holdsSecret = false; ///< in the text of which the preview is a part

    /// It lies in the folder itself.
    bool isLoose() const { return !relativePath.contains(u'/'); }
};
