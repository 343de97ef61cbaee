#pragma once

#include <QString>

/// Added next to marks that the parser would ignore between punctuation and letters. It isn't part of the text.
constexpr QChar hiddenLetter(0x2060);
/// Added around addresses, because the parser expects white space there.
constexpr QChar hiddenSpace(u'\v');

/// Rewrites a model's answer as valid CommonMark: models forget fences and empty lines, and use marks as ordinary
/// characters. If `isRich` is false, only headings, top-level bullets, bold text, and code have a meaning.
QString asCommonMark(const QString& answer, bool isRich);
