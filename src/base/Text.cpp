#include "base/Text.h"

#include <memory>
#include <unicode/ubrk.h>

namespace {
/// The position behind the first `count` characters, and how many there were.
/// ICU finds them, since Qt's own finder takes a flag behind another emoji for two characters.
std::pair<qsizetype, qsizetype> advance(QStringView text, qsizetype count)
{
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> characters(
        ubrk_open(UBRK_CHARACTER, "", text.utf16(), int32_t(text.size()), &status), &ubrk_close);
    qsizetype found = 0;
    qsizetype position = 0;
    while (found < count) {
        const int32_t next = ubrk_next(characters.get());
        if (next == UBRK_DONE)
            break;
        position = next;
        ++found;
    }
    return {position, found};
}
} // namespace

qsizetype characterCount(QStringView text)
{
    return advance(text, text.size()).second;
}

QString firstCharacters(QStringView text, qsizetype count)
{
    if (text.size() <= count)
        return text.toString();
    return text.first(advance(text, count).first).toString();
}
