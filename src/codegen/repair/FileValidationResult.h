#pragma once

#include <QStringList>

/// A file that its stack's tool rejects, or all errors that name no file.
struct FileValidationResult
{
    QString filePath; ///< relative to the folder of its project; empty for errors without a file
    QStringList errors;

    bool operator==(const FileValidationResult&) const = default;
};
