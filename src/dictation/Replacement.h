#pragma once

#include <QString>

/// The text with the line breaks that the selection ends in. Answers are trimmed, so a replaced line would run into the
/// next one.
inline QString inPlaceOf(QStringView selection, const QString& text)
{
    qsizetype end = selection.size();
    while (end > 0 && (selection[end - 1] == u'\n' || selection[end - 1] == u'\r'))
        --end;
    return text.endsWith(u'\n') ? text : text + selection.sliced(end).toString();
}
