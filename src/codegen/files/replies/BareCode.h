#pragma once

#include <QStringList>

/// Code without fences around it, whose end must be found.
namespace BareCode {
/// Whether a trimmed line is code rather than words. `patterns` mark lines of its language.
bool isLine(const QString& line, const QStringList& patterns);

/// Drops what stands behind the code: words, and how to use the file at `path`, in lines that look like a script's own.
/// A script's texts that read like words stand in strings, comments and data.
void dropWhatFollows(QStringList& lines, const QStringList& patterns, const QString& path);

/// A shell script without the commands at its end with which it would call itself for ever.
QString withoutOwnCall(const QString& code, const QString& path);
} // namespace BareCode
