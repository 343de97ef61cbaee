#include "platform/linux/activity/WordEnd.h"

#include "base/text/LetterWithoutSpaces.h"

void WordEnd::type(char32_t character)
{
    const QString written = QString::fromUcs4(&character, 1);
    const bool isLetter = QChar::isLetterOrNumber(character) || QChar::isMark(character);
    // A quotation mark ends a quotation if it follows a word, and otherwise begins one.
    const bool isQuotationMark = QStringView(u"\"“”„«»*_`").contains(written);
    const bool endsWord = isLetter ? needsSpaceAfter(written) : QStringView(u".,;:!?…)]}%").contains(written);
    *this = WordEnd(isQuotationMark ? m_needsSpace : endsWord);
}

void WordEnd::paste(const QString& text)
{
    if (text.isEmpty())
        return undo();
    m_neededSpaceBeforePaste = m_needsSpace;
    m_needsSpace = needsSpaceAfter(text);
}
