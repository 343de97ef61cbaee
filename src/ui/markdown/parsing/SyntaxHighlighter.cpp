#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include "ui/markdown/parsing/CodeLanguage.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

using SyntaxHighlighter::isWordCharacter;
using SyntaxHighlighter::Span;
using SyntaxHighlighter::Token;

constexpr QStringView keywords[] = {
    u"func",  u"let",   u"var",    u"if",   u"else", u"return",   u"class", u"struct", u"import",   u"for",
    u"while", u"guard", u"switch", u"case", u"def",  u"function", u"const", u"enum",   u"protocol", u"extension",
    u"self",  u"true",  u"false",  u"nil",  u"try",  u"catch",    u"throw", u"async",  u"await",
};

/// What starts a comment that continues to the end of the line.
struct CommentMarks
{
    bool slashes = false;
    bool hash = false;
    QStringView other = {};
};

struct Grammar
{
    QStringView languages; ///< as people write them, or as written after a fence
    CommentMarks comments = {};
    bool hasCharacters = false; ///< single quotes enclose a character, not a string
};

constexpr Grammar defaultGrammar{.languages = {}, .comments = {.slashes = true, .hash = true}};
constexpr Grammar python{.languages = u"python", .comments = {.hash = true}};
constexpr Grammar grammars[] = {
    python,
    {u"ruby shell yaml perl pl r make makefile toml dockerfile elixir julia cmake powershell ps1", {.hash = true}},
    {u"javascript typescript css json dart groovy vue svelte html", {.slashes = true}},
    {u"java kotlin go rust swift scala zig", {.slashes = true}, true},
    {u"c c++ c# objective-c objc", {.slashes = true, .hash = true}, true}, // preprocessor directives look like comments
    {u"sql lua haskell hs elm ada applescript", {.other = u"--"}},
    {u"clojure clj lisp scheme asm ini", {.other = u";"}},
    {u"erlang latex tex matlab prolog", {.other = u"%"}},
    {u"xml"},
};

/// Never colored.
constexpr QStringView proseLanguages = u"text txt plain plaintext email mail letter message markdown";

bool isOneOf(QStringView names, const QString& name)
{
    return names.split(u' ').contains(name);
}

/// Whether the text is a letter or the like. Models put those into code blocks, too, and don't name a language.
bool isProse(const QString& text)
{
    using Regex = QRegularExpression;
    static const Regex sentence(uR"((\p{L}+,? ){3}[^=<>{}\[\]\v]*[\w"'”“»)][.!?…]["'”“»)]?\h*$)"_s,
                                Regex::MultilineOption | Regex::UseUnicodePropertiesOption);
    static const Regex code(uR"([;{}]\h*$|\w\((?!s\))|[=!<>]=|[=-]>|::|</?\w+[\s/>]|^\h*(#|//|\$ |"""))"_s,
                            Regex::MultilineOption);
    return text.contains(sentence) && !text.contains(code);
}

/// Null if the text isn't code.
const Grammar* grammarOf(QStringView code, const QString& language)
{
    static const QRegularExpression pythonBlock(uR"(^\h*(def|class|for|while|if|elif|with|try)\b.*:\h*$)"_s,
                                                QRegularExpression::MultilineOption);
    if (language.isEmpty()) {
        const QString beginning = code.first(std::min<qsizetype>(code.size(), 2000)).toString();
        return isProse(beginning) ? nullptr : beginning.contains(pythonBlock) ? &python : &defaultGrammar;
    }
    const QString commonName = codeLanguageName(language);
    const QString name = (commonName.isEmpty() ? language : commonName).toLower();
    if (isOneOf(proseLanguages, name))
        return nullptr;
    const auto* found =
        std::ranges::find_if(grammars, [&](const Grammar& grammar) { return isOneOf(grammar.languages, name); });
    return found == std::end(grammars) ? &defaultGrammar : found;
}

/// Finds the spans in a single line, because they never continue on the next one.
class LineReader
{
public:
    LineReader(QStringView line, qsizetype offset, const Grammar& grammar, QList<Span>& spans)
        : m_line(line), m_offset(offset), m_grammar(grammar), m_spans(spans)
    {
    }

    void read()
    {
        while (m_position < m_line.size()) {
            const QChar c = m_line[m_position];
            if (beginsComment())
                addSpan(m_line.size(), Token::comment);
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

    void addSpan(qsizetype end, Token token)
    {
        m_spans.append({int(m_offset + m_position), int(end - m_position), token});
        m_position = end;
    }

    bool beginsComment() const
    {
        const auto& [slashes, hash, other] = m_grammar.comments;
        const QStringView rest = m_line.sliced(m_position);
        if (rest.front() == u'#')
            return hash && before(1).isSpace();
        if (!other.isEmpty() && rest.startsWith(other))
            return true;
        return slashes && rest.startsWith(u"//") && before(1) != u':'; // but not in an address
    }

    /// True for "don't", "I'm", and 1'000, but not for the prefixes in Python's b'' and C's L''.
    bool isApostrophe() const
    {
        const QChar last = before(1);
        return last.isDigit() || (last.isLetter() && (before(2).isLetter() || !u"rbufRBUFL"_s.contains(last)));
    }

    /// A Rust lifetime looks like a character without its closing quote.
    bool isLifetime() const
    {
        static const QRegularExpression character(uR"(^'(\\.[^']*|[^\\'])')"_s);
        constexpr qsizetype longest = 12;
        const QStringView rest = m_line.sliced(m_position);
        return m_grammar.hasCharacters &&
               !character.match(rest.first(std::min(rest.size(), longest)).toString()).hasMatch();
    }

    void readString()
    {
        const QChar quote = m_line[m_position];
        if (m_unclosedQuotes.contains(quote) || (quote == u'\'' && (isApostrophe() || isLifetime()))) {
            ++m_position;
            return;
        }
        qsizetype end = m_position + 1;
        while (end < m_line.size() && m_line[end] != quote)
            end += m_line[end] == u'\\' ? 2 : 1;
        if (end < m_line.size())
            addSpan(end + 1, Token::string);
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
            addSpan(end, Token::number);
        else if (before(1) != u'/' &&
                 std::ranges::find(keywords, word) != std::end(keywords)) // but not the "var" in a path
            addSpan(end, Token::keyword);
        else
            m_position = end;
    }

    QStringView m_line;
    qsizetype m_offset;
    const Grammar& m_grammar;
    QList<Span>& m_spans;
    qsizetype m_position = 0;
    QString m_unclosedQuotes; ///< quotation marks with no second one on this line, to search for it only once
};

} // namespace

QList<Span> SyntaxHighlighter::spans(QStringView code, const QString& language)
{
    QList<Span> spans;
    const Grammar* const grammar = grammarOf(code, language);
    if (!grammar)
        return spans;
    qsizetype offset = 0;
    for (const QStringView line : code.split(u'\n')) {
        LineReader(line, offset, *grammar, spans).read();
        offset += line.size() + 1;
    }
    return spans;
}
