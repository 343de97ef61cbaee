#pragma once

#include <QString>

/// Passwords have no shape: only a name tells them, in whichever language it is written.
namespace PasswordPatterns {
inline const QString type = QStringLiteral("Password");

/// Behind its name: in a variable, after a label or in a sentence.
QString named();

/// The words by which a label or a sentence leads to one, for both kinds of regular expressions.
QString introduction();

/// A table with a column of passwords, as browsers and password managers export it, with all its rows.
QString table();

/// The first line of a table with only blanks between its columns. Captures what stands before and behind the name of
/// the passwords' column.
QString alignedHeader();

/// The line above a list of passwords, each behind the name of what it opens.
QString listHeading();

/// What may be one in the user's notes, with no sign before it: "wifi password …". Also finds the "Office365" that a
/// password is for, so it is for texts about which nobody is asked.
QString noted();

/// What may be one in a text that was recognised: a table has no lines there, and a letter no accent. Also finds some
/// that are none, so it is for texts about which nobody is asked.
QString recognized();
} // namespace PasswordPatterns
