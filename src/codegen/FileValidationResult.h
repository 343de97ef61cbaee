#pragma once

#include <QStringList>

/// A file that its stack's tool rejects.
struct FileValidationResult
{
    QString filePath; ///< relative to the folder of its project
    QStringList errors;

    bool operator==(const FileValidationResult&) const = default;
};
