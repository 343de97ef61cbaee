#pragma once

#include "base/Files.h"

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
