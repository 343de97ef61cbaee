#pragma once

#include <QString>

/// Passwords have no shape: only a name tells them, in whichever language it is written.
namespace PasswordPatterns {
/// Behind its name: in a variable, after a label or in a sentence.
QString named();

/// A table with a column of passwords, as browsers and password managers export it, with all its rows.
QString table();

/// Such a table as text recognition reads it: without its lines, and at times one column after the other.
QString recognizedTable();
} // namespace PasswordPatterns
