#pragma once

#include "base/Text.h"

/// The first `count` characters, with `mark` behind them if the text had more.
inline QString shortened(const QString& text, qsizetype count, QStringView mark = u"…")
{
    QString beginning = firstCharacters(text, count);
    if (beginning.size() < text.size())
        beginning.append(mark);
    return beginning;
}
