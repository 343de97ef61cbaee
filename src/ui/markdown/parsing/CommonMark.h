#pragma once

#include <QString>

/// Stands beside marks that would be none between punctuation and letters. It isn't part of the text.
constexpr QChar hiddenLetter(0x2060);
/// Where an address begins and ends, for the parser wants white space there.
constexpr QChar hiddenSpace(u'\v');

/// A model's answer as the standard would have it written: models forget fences and empty lines, and use marks as
/// plain characters. Without isRich, only headings, top-level bullets, bold text and code are marks.
QString asCommonMark(const QString& answer, bool isRich);
