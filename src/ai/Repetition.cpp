#include "ai/Repetition.h"

#include <algorithm>
#include <QList>
#include <vector>

namespace {
constexpr qsizetype minLength = 600;
constexpr qsizetype minLengthInCode = 4000; ///< equal lines are normal in code, for example in a drawn game board
constexpr qsizetype maxPassageLength = 2000;

/// Whether the last `length` characters may be lines of code or data: no line ends with a word or like a sentence. If
/// there are only numbers, a single line is enough.
bool looksLikeCode(QStringView text, qsizetype length)
{
    bool hasLine = false;
    bool hasLetter = false;
    bool hasDigit = false;
    for (qsizetype i = text.size() - length; i < text.size(); ++i) {
        hasLetter |= text[i].isLetter();
        hasDigit |= text[i].isDigit();
        const QChar last = text[i - 1];
        if (text[i] != u'\n' || last.isSpace())
            continue;
        if (last.isLetter() || QStringView(u".!?:…_").contains(last))
            return false;
        hasLine = true;
    }
    return hasLine || (hasDigit && !hasLetter);
}

QList<QStringView> linesAndSentences(QStringView text)
{
    QList<QStringView> found;
    qsizetype begin = 0;
    for (qsizetype i = 0; i <= text.size(); ++i) {
        const bool isEnd = i == text.size() || text[i] == u'\n' ||
                           (i > begin && text[i].isSpace() && QStringView(u".!?:;…").contains(text[i - 1]));
        if (!isEnd)
            continue;
        if (const QStringView one = text.sliced(begin, i - begin).trimmed(); !one.isEmpty())
            found.append(one);
        begin = i;
    }
    return found;
}
} // namespace

qsizetype repetitionAtEnd(QStringView text, qsizetype expectedTimes)
{
    const qsizetype size = std::min(text.size(), 3 * maxPassageLength);
    const auto fromEnd = [&](qsizetype i) { return text[text.size() - 1 - i]; };
    // The Z-function of the reversed text: how many characters before the end repeat with a period of `i`.
    std::vector<qsizetype> repeatedLengths(size_t(size), 0);
    for (qsizetype i = 1, left = 0, right = 0; i <= size / 3; ++i) {
        qsizetype& length = repeatedLengths[size_t(i)];
        if (i < right)
            length = std::min(right - i, repeatedLengths[size_t(i - left)]);
        while (i + length < size && fromEnd(length) == fromEnd(i + length))
            ++length;
        if (i + length > right) {
            left = i;
            right = i + length;
        }
        if (length < 2 * i || length + i < minLength || (length + i < minLengthInCode && looksLikeCode(text, i)))
            continue;
        while (expectedTimes > 1 && i + length < text.size() && fromEnd(length) == fromEnd(i + length))
            ++length;
        if (length < (expectedTimes + 1) * i)
            return 0;
        // The word before the repetition may happen to end like the passage. Then the repetition seems to begin inside
        // that word.
        const auto isWithinWord = [&](qsizetype surplus) {
            return !fromEnd(surplus).isSpace() && !fromEnd(surplus).isPunct();
        };
        const qsizetype maxSurplus = length - (expectedTimes - 1) * i;
        qsizetype surplus = maxSurplus;
        while (surplus > maxSurplus - i && isWithinWord(surplus))
            --surplus;
        return surplus;
    }
    return 0;
}

qsizetype maxConsecutiveRepeats(QStringView text)
{
    constexpr qsizetype maxBlockLength = 40; // in lines or sentences
    const QList<QStringView> all = linesAndSentences(text);
    qsizetype maxRepeats = 1;
    for (qsizetype block = 1; block <= maxBlockLength; ++block) {
        qsizetype equalInARow = 0;
        for (qsizetype i = block; i < all.size(); ++i) {
            equalInARow = all[i] == all[i - block] ? equalInARow + 1 : 0;
            maxRepeats = std::max(maxRepeats, 1 + equalInARow / block);
        }
    }
    return maxRepeats;
}
