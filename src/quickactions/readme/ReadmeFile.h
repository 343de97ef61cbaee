#pragma once

#include <QString>

/// Writes README.md to the folder. If that name is taken, uses README_1.md and so on. Never replaces a file. Returns
/// the file's name. Throws a `FileError`.
QString writeReadme(const QString& folder, const QString& text);
