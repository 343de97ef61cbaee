#pragma once

#include "base/text/Text.h"

/// `shortened` with a bound on the size too, for a text from outside: one character can have any number of marks.
inline QString boundedText(const QString& text, qsizetype count, QStringView mark = u"…")
{
    constexpr qsizetype codeUnitsPerCharacter = 4;
    QString beginning = firstCharacters(QStringView(text).left(count * codeUnitsPerCharacter), count);
    if (beginning.size() < text.size())
        beginning.append(mark);
    return beginning;
}
