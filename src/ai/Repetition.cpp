#include "ai/Repetition.h"

qsizetype repetitionAtEnd(QStringView text)
{
    constexpr qsizetype examined = 4000;
    if (text.size() < examined)
        return 0;
    const QStringView end = text.last(examined);
    for (qsizetype passage = 1; passage <= examined / 3; ++passage) {
        if (end.sliced(passage) != end.chopped(passage))
            continue;
        qsizetype start = text.size() - examined;
        while (start > 0 && text[start - 1] == text[start - 1 + passage])
            --start;
        // The text before the first passage may happen to end like it, so keep the rest of the word.
        qsizetype kept = start + passage;
        while (kept < start + 2 * passage && !text[kept].isSpace())
            ++kept;
        return text.size() - kept;
    }
    return 0;
}
