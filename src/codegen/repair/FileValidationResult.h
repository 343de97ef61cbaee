#pragma once

#include <QStringList>

/// A file that its stack's tool rejects. Errors that don't name a file are collected in a result without a path.
struct FileValidationResult
{
    QString filePath; ///< relative to the folder of its project; empty for errors without a file
    QStringList errors;

    bool operator==(const FileValidationResult&) const = default;
};
