#include "ai/Repetition.h"

#include <algorithm>
#include <vector>

namespace {
constexpr qsizetype shortest = 600;
constexpr qsizetype longestPassage = 2000;
} // namespace

qsizetype repetitionAtEnd(QStringView text)
{
    const QStringView end = text.last(std::min(text.size(), 3 * longestPassage));
    const qsizetype size = end.size();
    const auto fromEnd = [&](qsizetype i) { return end[size - 1 - i]; };
    // The Z-function of the reversed text: how far it goes on with a period of `i` characters.
    std::vector<qsizetype> same(size_t(size), 0);
    for (qsizetype i = 1, left = 0, right = 0; i <= size / 3; ++i) {
        qsizetype& length = same[size_t(i)];
        if (i < right)
            length = std::min(right - i, same[size_t(i - left)]);
        while (i + length < size && fromEnd(length) == fromEnd(i + length))
            ++length;
        if (i + length > right) {
            left = i;
            right = i + length;
        }
        if (length < 2 * i || length + i < shortest)
            continue;
        // The words before the passage may end like it, so that it seems to begin within them.
        const auto isWithinWord = [&](qsizetype surplus) {
            return !fromEnd(surplus).isSpace() && !fromEnd(surplus).isPunct();
        };
        qsizetype surplus = length;
        while (surplus > length - i && isWithinWord(surplus))
            --surplus;
        return surplus;
    }
    return 0;
}
