/*
 * Builds the result in one walk over the edits, which the map sorts by start and then by end. An
 * insertion therefore comes before a replacement that starts at the same position.
 */
#include "generators/mobile/repair/Edits.h"

QString Edits::appliedTo(const QString& text) const
{
    if (m_edits.empty())
        return text;
    QString result;
    qsizetype copiedEnd = 0;
    for (const auto& [range, replacement] : m_edits) {
        // An edit may begin exactly where the last one ended.
        if (range.first < copiedEnd)
            continue;
        result += QStringView(text).sliced(copiedEnd, range.first - copiedEnd);
        result += replacement;
        copiedEnd = range.second;
    }
    return result.append(QStringView(text).sliced(copiedEnd));
}
