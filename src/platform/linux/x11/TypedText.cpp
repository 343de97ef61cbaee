#include "platform/linux/x11/TypedText.h"

#include "base/text/LetterWithoutBlanks.h"

namespace {
/// `isInWord`: the character before it needs a space, too.
bool needsSpaceBehind(char32_t character, bool isInWord)
{
    const QString written = QString::fromUcs4(&character, 1);
    const auto isOneOf = [&written](QStringView some) { return some.contains(written); };
    if (QChar::isLetterOrNumber(character) || QChar::isMark(character))
        return needsBlankBehind(written);
    if (isOneOf(u"\"“”„«»*_`")) // they open a quotation or end it
        return isInWord;
    if (isOneOf(u"-–—")) // "self-", but "on Monday -"
        return !isInWord;
    return isOneOf(u".,;:!?…)]}%&+=€");
}
} // namespace

TypedText::TypedText(const QString& text)
{
    for (const char32_t character : text.right(64).toUcs4())
        add(character);
}

void TypedText::add(char32_t character)
{
    m_needsSpace = m_needsSpace << 1 | quint64(needsSpaceBehind(character, needsSpace()));
}
