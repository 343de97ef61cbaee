#include "platform/linux/x11/TypedText.h"

#include "base/text/LetterWithoutSpaces.h"
#include "platform/Pasteboard.h"

namespace {
/// `isInWord` means that the previous character also needs a space after it.
bool isFollowedBySpace(char32_t character, bool isInWord)
{
    const QString written = QString::fromUcs4(&character, 1);
    const auto isOneOf = [&written](QStringView some) { return some.contains(written); };
    if (QChar::isLetterOrNumber(character) || QChar::isMark(character))
        return needsSpaceAfter(written);
    if (isOneOf(u"\"“”„«»*_`")) // at the beginning or end of a quotation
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
    setText(m_needsSpace << 1 | quint64(isFollowedBySpace(character, needsSpace())));
    m_isWithinLine = character != U'\r';
    if (!m_isWithinLine)
        m_isWordAtLineEnd.reset();
}

void TypedText::removeLast()
{
    setText(m_needsSpace >> 1);
}

void TypedText::removeWord()
{
    // At the end of the line, either another word or a space is now before the caret.
    m_isWordAtLineEnd ? setText(0) : forget();
}

void TypedText::leaveLineEnd()
{
    m_isWordAtLineEnd = m_isWordAtLineEnd.value_or(needsSpace());
    setText(0);
}

void TypedText::returnToLineEnd()
{
    setText(quint64(m_isWordAtLineEnd.value_or(needsSpace())));
    m_isWordAtLineEnd.reset();
    m_knownSince = std::chrono::steady_clock::now();
}

void TypedText::paste(const QString& text)
{
    if (m_beforePastes.isEmpty())
        m_knownSince = std::chrono::steady_clock::now();
    m_beforePastes << m_needsSpace;
    m_needsSpace = TypedText(text).m_needsSpace;
}

void TypedText::undo()
{
    if (m_beforePastes.isEmpty())
        return forget();
    m_needsSpace = m_beforePastes.takeLast();
    if (m_beforePastes.isEmpty())
        m_knownSince = {};
}

void TypedText::setText(quint64 needsSpace)
{
    m_needsSpace = needsSpace;
    m_isWithinLine = false;
    m_beforePastes.clear();
    m_knownSince = {};
}

Task<> readPaste(std::function<TypedText&()> typed)
{
    typed().paste({});
    const TypedText before = typed();
    const QString text = (co_await Pasteboard::shared().copiedText()).text;
    if (typed() != before) // the user has already done something else
        co_return;
    typed().undo();
    typed().paste(text);
}
