#pragma once

#include <QString>

/// One letter of a script that puts no blanks between words or sentences, as a regular expression.
inline constexpr char16_t letterWithoutBlanks[] =
    uR"([\p{Han}\p{Hiragana}\p{Katakana}\p{Thai}\p{Lao}\p{Khmer}\p{Myanmar}])";

/// Whether the next word needs a blank before it: there is no white space yet, and the script puts some between words.
bool needsBlankBehind(const QString& text);
