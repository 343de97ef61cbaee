#pragma once

#include <QStringList>

/// Finds the end of code that has no fences around it.
namespace BareCode {
/// Whether a trimmed line is code rather than prose. `patterns` are line beginnings in its language.
bool isCodeLine(const QString& line, const QStringList& patterns);

/// Drops what follows the code: prose, and commands that show how to use the file at `path`, even though they look like
/// part of a script. Strings, comments, and data stay, even if they read like prose.
void dropTrailingText(QStringList& lines, const QStringList& patterns, const QString& path);

/// Removes commands at the end of a shell script that would make the script call itself forever.
QString withoutSelfCall(const QString& code, const QString& path);
} // namespace BareCode
