/*
 * Parses only the slice from the first "[" to the last "]", so one malformed character between
 * them yields nothing.
 */
#include "ai/ReplyArray.h"

#include <QJsonDocument>

std::optional<QJsonArray> arrayIn(const QString& answer)
{
    const qsizetype first = answer.indexOf(u'[');
    const qsizetype last = answer.lastIndexOf(u']');
    // A missing "]" gives -1, which is less than any found `first`, so the second test covers it
    // too.
    if (first < 0 || last < first)
        return {};
    const QJsonDocument json = QJsonDocument::fromJson(answer.sliced(first, last - first + 1).toUtf8());
    return json.isArray() ? std::optional(json.array()) : std::nullopt;
}
