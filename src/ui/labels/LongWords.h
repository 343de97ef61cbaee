#pragma once

#include <QRegularExpression>

/// A label breaks lines only between words, and the end of a long address is what tells where it leads: this lets it
/// break inside long ones.
inline QString withBreaksInLongWords(QString text)
{
    static const QRegularExpression longWord(QStringLiteral(R"((\S{20})(?=\S))"));
    return text.replace(longWord, QStringLiteral("\\1\u200B"));
}
