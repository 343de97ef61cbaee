#pragma once

#include <QString>

/// A regular expression for a character of a writing system that doesn't put spaces between words or sentences.
inline constexpr char16_t letterWithoutSpaces[] =
    uR"([\p{Han}\p{Hiragana}\p{Katakana}\p{Thai}\p{Lao}\p{Khmer}\p{Myanmar}])";

/// Whether a space is needed before the next word. It isn't if the text already ends with white space, or its writing
/// system doesn't use spaces.
bool needsSpaceAfter(const QString& text);
