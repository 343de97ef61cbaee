#pragma once

#include <QString>

/// Writes README.md into the folder or, when that name is taken, README_1.md and so on. Nothing is ever replaced.
/// Returns the file's name; throws a `FileError`.
QString writeReadme(const QString& folder, const QString& text);
