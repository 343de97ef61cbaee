/*
 * Searches by comparing bytes: the constructor turns the text into case-folded UTF-8 once, and
 * `contains` and `startsWithWords` pass their phrase through the same conversion, so that both
 * sides have the same form. Spoken text also loses commas, quotation marks and dashes, while typed
 * text keeps its punctuation.
 */
#include "dictation/requests/PhraseSearch.h"

#include "base/text/Text.h"

#include <cstring>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Replaces whitespace, and the punctuation that a speech recognizer puts within a sentence, with single spaces. A
/// regular expression would take longer than the search itself.
QString withSingleSpaces(QString text)
{
    constexpr std::u16string_view punctuation = u",;:\"“”„«»…–—-";
    text.replace("..."_L1, " "_L1);
    QString plain;
    plain.reserve(text.size());
    for (const QChar c : std::as_const(text)) {
        if (c.isLetter() || !(c.isSpace() || punctuation.find(c.unicode()) != punctuation.npos))
            plain += c == u'’' ? QChar(u'\'') : c;
        else if (!plain.endsWith(u' '))
            plain += u' ';
    }
    return plain;
}

QByteArray comparable(QString text, Transcript::Source source)
{
    if (source == Transcript::Source::spoken)
        text = withSingleSpaces(std::move(text));
    return caseFolded(text).toUtf8();
}

} // namespace

PhraseSearch::PhraseSearch(const QString& text, Transcript::Source source)
    : m_source(source), m_text(comparable(text, source))
{
}

bool PhraseSearch::contains(QStringView phrase) const
{
    const QByteArray wanted = comparable(phrase.toString(), m_source);
    // An empty phrase would be found anywhere, and a spoken "," becomes a space, which nearly any
    // text contains, so both are rejected.
    return memmem(m_text.constData(), m_text.size(), wanted.constData(), wanted.size()) &&
           !QString::fromUtf8(wanted).trimmed().isEmpty();
}

bool PhraseSearch::matches(const QRegularExpression& pattern) const
{
    return QString::fromUtf8(m_text.trimmed()).contains(pattern);
}

bool PhraseSearch::startsWithWords(QStringView phrase) const
{
    // The added spaces mark the end of a word, even where the text ends: "translate " begins
    // "translate this " but not "translated. ".
    return (m_text.trimmed() + ' ').startsWith(comparable(phrase.toString(), m_source) + ' ');
}
