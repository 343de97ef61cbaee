#pragma once

#include <QRegularExpression>

/// Allows line breaks within long words. Labels break lines only between words, but the end of a long address has to be
/// visible, because it shows where the link leads.
inline QString withBreaksInLongWords(QString text)
{
    static const QRegularExpression longWord(QStringLiteral(R"((\S{20})(?=\S))"));
    return text.replace(longWord, QStringLiteral("\\1\u200B"));
}
