#include "generators/mobile/repair/Edits.h"

QString Edits::appliedTo(const QString& text) const
{
    if (m_edits.empty())
        return text;
    QString result;
    qsizetype copied = 0;
    for (const auto& [range, replacement] : m_edits) {
        if (range.first < copied)
            continue;
        result += QStringView(text).sliced(copied, range.first - copied);
        result += replacement;
        copied = range.second;
    }
    return result.append(QStringView(text).sliced(copied));
}
