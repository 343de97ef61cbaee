/*
 * Splits text into lowercase words and measures how many of them two texts share.
 */
#include "base/text/Words.h"

#include "base/text/LetterWithoutSpaces.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

QStringList wordsIn(const QString& text, qsizetype minLength)
{
    // A letter from a writing system without spaces is captured as group 1. A run of other letters
    // stops before it.
    static const QRegularExpression word(uR"((%1)|(?:(?!%1)[\p{L}\p{M}])+)"_s.arg(letterWithoutSpaces),
                                         QRegularExpression::UseUnicodePropertiesOption);
    QStringList words;
    for (const QRegularExpressionMatch& found : word.globalMatch(text.toLower())) {
        if (found.capturedLength() >= minLength || found.hasCaptured(1))
            words << found.captured();
    }
    return words;
}

bool containsSimilarWord(const QStringList& words, const QString& word)
{
    return std::ranges::any_of(words, [&](const QString& other) {
        return other == word || (other.size() > 1 && word.size() > 1 && other.startsWith(word.first(2)));
    });
}

qsizetype countShared(const QStringList& words, const QStringList& others)
{
    // Only the others become a set, so a word that is repeated in `words` counts each time.
    const QSet<QString> known(others.begin(), others.end());
    return std::ranges::count_if(words, [&](const QString& word) { return known.contains(word); });
}

bool areMostlyIn(const QStringList& words, const QStringList& others)
{
    // Avoids fractions: 3 of 4 words give 12 >= 12. An empty list counts as mostly included.
    return countShared(words, others) * 4 >= words.size() * 3;
}

bool haveSameWords(const QString& one, const QString& other)
{
    const QStringList words = wordsIn(one);
    const QStringList others = wordsIn(other);
    // The braces make `minmax` return copies instead of references to temporary sizes.
    const auto [fewer, more] = std::minmax({words.size(), others.size()});
    // Texts without any words never count as the same.
    return fewer > 0 && fewer * 4 >= more * 3 && areMostlyIn(words, others) && areMostlyIn(others, words);
}
