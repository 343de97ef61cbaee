#pragma once

#include <QString>

/// Passwords have no typical form. Only the name before them gives them away, in any language.
namespace PasswordPatterns {
inline const QString type = QStringLiteral("Password");

/// The word "password" in about twenty languages.
QString mention();

/// A word with letters and a digit that isn't an address or the name of a file. It may begin right after a separator
/// such as ":". Only works with Qt, like the next two.
QString wordWithDigit();

/// A word like that with uppercase and lowercase letters, or with a mark such as "&" inside. Also matches "MP3-Player",
/// so only use it if the user isn't asked about the result.
QString likelyWord();

/// A word like those above that is hardly ever a name: it has a mark between its letters and digits, or looks random.
QString randomWord();

/// A password after its name: in a variable, after a label, or in a sentence.
QString afterName();

/// The words of a label or a sentence that come before a password. Works with both RE2 and Qt.
QString introduction();

/// A table with a password column, including all rows, as browsers and password managers export it.
QString table();

/// A table header with nothing but spaces between the columns. Captures what comes before and after the name of the
/// password column.
QString alignedHeader();

/// The line above a list of passwords, in which each password follows the name of what it's for.
QString listHeading();

/// Possible passwords in the user's notes without a colon or the like before them: "wifi password …". Also matches the
/// "Office365" that a password is for, so only use it if the user isn't asked about the result.
QString inNotes();

/// Possible passwords in text recognized from an image, in which tables lose their lines and letters their accents.
/// Also matches other things, so only use it if the user isn't asked about the result.
QString inRecognizedText();
} // namespace PasswordPatterns
