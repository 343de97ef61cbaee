#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include <algorithm>
#include <QString>

namespace {

using SyntaxHighlighter::isWordCharacter;
using SyntaxHighlighter::Span;
using SyntaxHighlighter::Token;

constexpr QStringView keywords[] = {
    u"func",  u"let",   u"var",    u"if",   u"else", u"return",   u"class", u"struct", u"import",   u"for",
    u"while", u"guard", u"switch", u"case", u"def",  u"function", u"const", u"enum",   u"protocol", u"extension",
    u"self",  u"true",  u"false",  u"nil",  u"try",  u"catch",    u"throw", u"async",  u"await",
};

/// Reads one line; nothing that is coloured reaches into the next.
class LineReader
{
public:
    LineReader(QStringView line, qsizetype offset, QList<Span>& spans) : m_line(line), m_offset(offset), m_spans(spans)
    {
    }

    void read()
    {
        while (m_position < m_line.size()) {
            const QChar c = m_line[m_position];
            if (beginsComment())
                take(m_line.size(), Token::comment);
            else if (c == u'"' || c == u'\'')
                readString();
            else if (isWordCharacter(c))
                readWord();
            else
                ++m_position;
        }
    }

private:
    QChar before(qsizetype distance) const
    {
        return m_position >= distance ? m_line[m_position - distance] : QChar(u' ');
    }

    void take(qsizetype end, Token token)
    {
        m_spans.append({int(m_offset + m_position), int(end - m_position), token});
        m_position = end;
    }

    bool beginsComment() const
    {
        if (m_line[m_position] == u'#')
            return before(1).isSpace();
        return m_line.sliced(m_position).startsWith(u"//") && before(1) != u':'; // not in an address
    }

    void readString()
    {
        const QChar quote = m_line[m_position];
        const bool isApostrophe = quote == u'\'' && before(1).isLetter() && before(2).isLetter();
        if (isApostrophe || m_unclosedQuotes.contains(quote)) {
            ++m_position;
            return;
        }
        qsizetype end = m_position + 1;
        while (end < m_line.size() && m_line[end] != quote)
            end += m_line[end] == u'\\' ? 2 : 1;
        if (end < m_line.size())
            take(end + 1, Token::string);
        else
            m_unclosedQuotes += quote;
    }

    void readWord()
    {
        qsizetype end = m_position;
        while (end < m_line.size() && isWordCharacter(m_line[end]))
            ++end;
        const QStringView word = m_line.sliced(m_position, end - m_position);
        if (std::ranges::all_of(word, [](QChar c) { return c.isDigit(); }))
            take(end, Token::number);
        else if (before(1) != u'/' &&
                 std::ranges::find(keywords, word) != std::end(keywords)) // not the "var" of a path
            take(end, Token::keyword);
        else
            m_position = end;
    }

    QStringView m_line;
    qsizetype m_offset;
    QList<Span>& m_spans;
    qsizetype m_position = 0;
    QString m_unclosedQuotes; ///< where one finds no end, no later one of its kind does: the line is searched once
};

} // namespace

QList<Span> SyntaxHighlighter::spans(QStringView code)
{
    QList<Span> spans;
    qsizetype offset = 0;
    for (const QStringView line : code.split(u'\n')) {
        LineReader(line, offset, spans).read();
        offset += line.size() + 1;
    }
    return spans;
}
