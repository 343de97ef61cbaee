#pragma once

#include <QString>

// Text as people count it: a character is what they see as one (a grapheme cluster), however many code units it takes.

qsizetype characterCount(QStringView text);

/// The first `count` characters, or the whole text when it has no more.
QString firstCharacters(QStringView text, qsizetype count);
