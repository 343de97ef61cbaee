#pragma once

#include "base/AppPaths.h"
#include "base/Files.h"

/// Where the server's identity and its audit log lie.
inline QString companionFolder()
{
    return AppPaths::supportDirectory() + QStringLiteral("/mobile-companion");
}

/// Nothing only when the file is definitely missing; any other failure is a FileError.
inline std::optional<QByteArray> readFileIfPresent(const QString& path)
{
    try {
        return readFile(path);
    } catch (const FileError& error) {
        if (error.kind != FileError::Kind::notFound)
            throw;
        return {};
    }
}
