/*
 * Measures and cuts text by the characters that people see, and compares, cleans, and inspects it.
 * Counting and cutting go through a single ICU iterator: `shortened` and `boundedText` rely on
 * `firstCharacters`, which takes its cut from `characterBoundaries`. Counts are in characters,
 * while positions and sizes are in UTF-16 code units.
 */
#include "base/text/Text.h"

#include <memory>
#include <QRegularExpression>
#include <unicode/ubrk.h>

using namespace Qt::StringLiterals;

namespace {
/// Calls `endsAt` with the position after each of the first `count` characters. Uses ICU, because Qt treats a flag
/// after another emoji as two characters.
void forEachCharacter(QStringView text, qsizetype count, auto endsAt)
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> characters(
        ubrk_open(UBRK_CHARACTER, "", text.utf16(), int32_t(text.size()), &status), &ubrk_close);
    for (qsizetype found = 0; found < count; ++found) {
        const int32_t end = ubrk_next(characters.get());
        if (end == UBRK_DONE)
            break;
        endsAt(end);
    }
}
} // namespace

qsizetype characterCount(QStringView text)
{
    qsizetype count = 0;
    // Each character takes at least one code unit, so the size is a sufficient limit.
    forEachCharacter(text, text.size(), [&count](qsizetype) { ++count; });
    return count;
}

QString firstCharacters(QStringView text, qsizetype count)
{
    // A text with this few code units can't have more characters than that, so there's no need to
    // look for boundaries.
    if (text.size() <= count)
        return text.toString();
    // The list begins with 0, so there's a last element even if `count` is 0.
    return text.first(characterBoundaries(text, count).last()).toString();
}

QList<qsizetype> characterBoundaries(QStringView text, qsizetype count)
{
    QList<qsizetype> boundaries{0};
    forEachCharacter(text, count, [&boundaries](qsizetype end) { boundaries.append(end); });
    return boundaries;
}

QString shortened(const QString& text, qsizetype count, QStringView mark)
{
    QString beginning = firstCharacters(text, count);
    if (beginning.size() < text.size())
        beginning.append(mark);
    return beginning;
}

QString boundedText(const QString& text, qsizetype count, QStringView mark)
{
    // For 100 characters, at most 400 code units are examined. Text with larger characters may end
    // before the 100th one, and still gets the mark because it was cut.
    constexpr qsizetype codeUnitsPerCharacter = 4;
    QString beginning = firstCharacters(QStringView(text).left(count * codeUnitsPerCharacter), count);
    if (beginning.size() < text.size())
        beginning.append(mark);
    return beginning;
}

bool endsInQuestionMark(const QString& text)
{
    // A semicolon only counts if no other letter stands between it and a Greek one, so "code;"
    // isn't a question.
    static const QRegularExpression mark(uR"((?:[?？؟\x{37E}]|\p{Greek}\P{L}*;)\s*$)"_s,
                                         QRegularExpression::UseUnicodePropertiesOption);
    return text.contains(mark);
}

QString inLowerCase(const QString& text)
{
    return text.toLower().replace(u"i\u0307"_s, u"i"_s);
}

QString caseFolded(const QString& text)
{
    // İ is covered both as a single letter and as i followed by U+0307. Case folding leaves ı as
    // it is, so it needs its own replacement.
    return text.toCaseFolded().replace(u'İ', u'i').replace(u"i\u0307"_s, u"i"_s).replace(u'ı', u'i');
}

bool containsIgnoringCase(const QString& text, const QString& part)
{
    return caseFolded(text).contains(caseFolded(part));
}

QString withoutDirectionChanges(QString text)
{
    return text.removeIf([](QChar character) {
        return (character >= u'\u202A' && character <= u'\u202E') || (character >= u'\u2066' && character <= u'\u2069');
    });
}

qsizetype longestRepetition(QStringView text, QChar character)
{
    qsizetype longest = 0, run = 0;
    for (const QChar each : text) {
        run = each == character ? run + 1 : 0;
        longest = std::max(longest, run);
    }
    return longest;
}
