/*
 * Keeps flags about how the written text ends, deriving each state from the one before. Pasting
 * also saves the previous state for a single undo, and typing discards it.
 */
#include "platform/TextEnd.h"

#include "base/text/LetterWithoutSpaces.h"

void TextEnd::type(char32_t character)
{
    m_beforePaste = {};
    if (character == U'\b') {
        // After "word." one backspace makes the word the end again. A second one has nothing to go
        // back to, so it clears every flag.
        m_now = {.needsSpace = m_now.isBehindWord, .isWithinSentence = m_now.isBehindWord};
        return;
    }
    const QString written = QString::fromUcs4(&character, 1);
    const bool isLetter = QChar::isLetterOrNumber(character) || QChar::isMark(character);
    // A quotation mark ends a quotation if it follows a word, and otherwise begins one.
    const bool isQuotationMark = QStringView(u"\"“”„«»*_`").contains(written);
    const bool endsWord = isLetter ? needsSpaceAfter(written) : QStringView(u".,;:!?…)]}%").contains(written);
    m_now = {.needsSpace = isQuotationMark ? m_now.needsSpace : endsWord,
             .isWithinSentence = isLetter || character == U',' || (character == U' ' && m_now.isWithinSentence),
             .isBehindWord = m_now.needsSpace && m_now.isWithinSentence,
             .isBehindComma = character == U',' || (QChar::isSpace(character) && m_now.isBehindComma)};
}

void TextEnd::paste(const QString& text)
{
    if (text.isEmpty())
        return undo();
    const bool isBehindWord = text.size() > 1 && text.at(text.size() - 2).isLetterOrNumber();
    // The comma survives only if a line break followed it: pasting after "Hi," and Enter keeps it,
    // but pasting on the same line doesn't.
    m_beforePaste = std::exchange(m_now, {.needsSpace = needsSpaceAfter(text),
                                          .isBehindWord = isBehindWord,
                                          .isBehindComma = m_now.isBehindComma && !m_now.isWithinSentence});
}
