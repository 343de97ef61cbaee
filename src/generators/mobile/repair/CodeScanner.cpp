/*
 * Sorts source text into code, comments and strings in a single walk from start to end. A stack of
 * frames records what the current position is nested in, and the top frame decides which rules
 * apply next. Opening a string, an inserted expression or a JSX tag pushes a frame, and its end
 * pops it. Every step moves on through `take`, which writes the kinds and remembers where the last
 * visible code ended. Looking back from there tells a regular expression from a division, and a
 * JSX element from a comparison.
 */
#include "generators/mobile/repair/CodeScanner.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = CharacterKind;

namespace {
/// What the scanner is currently inside of. Strings can contain code, which can contain strings, and so on.
struct Frame
{
    // A JSX element keeps one frame throughout: `tag` up to its ">", then `children`, then
    // `closingTag` from "</" to the last ">".
    enum class Mode { code, string, tag, closingTag, children };

    Mode mode = Mode::code;
    QString end = {};           ///< closing quotes of a string, or the bracket that ends this code
    QString escape = {};        ///< empty in a raw string
    QString interpolation = {}; ///< including its opening bracket
    bool spansLines = false;
    int depth = 0; ///< open brackets in this code
};
using Mode = Frame::Mode;

class Scanner
{
public:
    Scanner(QStringView text, Syntax syntax) : m_text(text), m_syntax(syntax), m_kinds(size_t(text.size())) {}

    // Ends on broken input too, because each branch takes at least one code unit. Comments aren't
    // looked for in strings or between tags, so the // of a URL stays text there.
    std::vector<Kind> scan() &&
    {
        while (m_at < m_text.size()) {
            if (const Mode mode = m_frames.back().mode; mode == Mode::string)
                inString();
            else if (mode == Mode::children)
                inChildren();
            else if (!takeComment())
                mode == Mode::code ? inCode() : inTag();
        }
        return std::move(m_kinds);
    }

private:
    bool isScript() const { return m_syntax == Syntax::typeScript || m_syntax == Syntax::tsx; }
    bool isNext(QStringView word) const { return !word.isEmpty() && m_text.sliced(m_at).startsWith(word); }
    static bool isWordCharacter(QChar character) { return character.isLetterOrNumber() || character == u'_'; }

    // The count is cut to what's left, because a backslash at the very end asks for one unit too
    // many. Whitespace, comments and string contents don't move `m_codeEnd`, so checks that look
    // back see past them.
    void take(qsizetype count, Kind kind = Kind::code)
    {
        count = std::min(count, m_text.size() - m_at);
        std::fill_n(m_kinds.begin() + m_at, count, kind);
        m_at += count;
        if (kind == Kind::code && !m_text[m_at - 1].isSpace())
            m_codeEnd = m_at;
    }
    void enter(qsizetype count, Frame frame)
    {
        take(count);
        m_frames.push_back(std::move(frame));
    }
    void leave(qsizetype count)
    {
        take(count);
        m_frames.pop_back();
    }

    bool takeComment()
    {
        if (isNext(u"//")) {
            const qsizetype end = m_text.indexOf(u'\n', m_at);
            take((end < 0 ? m_text.size() : end) - m_at, Kind::comment);
            return true;
        }
        if (!isNext(u"/*"))
            return false;
        int depth = 0;
        do {
            const int step = isNext(u"*/") ? -1 : isNext(u"/*") && (depth == 0 || !isScript());
            depth += step;
            take(step == 0 ? 1 : 2, Kind::comment);
        } while (depth > 0 && m_at < m_text.size());
        return true;
    }

    void inCode()
    {
        const QChar character = m_text[m_at];
        Frame& frame = m_frames.back();
        // Comes before the counting below, because at depth 0 this bracket belongs to the frame's
        // opener. In Swift's `\(f(x))`, the first ")" brings the depth from 1 to 0, and the second
        // ends the frame. The outermost frame has an empty end, which `isNext` rejects, so the
        // stack never runs empty here.
        if (frame.depth == 0 && isNext(frame.end))
            return leave(1);
        if (u"\"'`#"_s.contains(character) && enterString())
            return;
        if (character == u'/' && isScript() && expectsValue() && takeRegularExpression())
            return;
        if (character == u'<' && m_syntax == Syntax::tsx && expectsValue() && isElementNext())
            return enter(1, {Mode::tag});
        frame.depth += int(character == u'{' || character == u'(') - int(character == u'}' || character == u')');
        take(1);
    }

    bool enterString()
    {
        const QString quote = m_text[m_at];
        if (m_syntax == Syntax::swift)
            return enterSwiftString();
        if (quote == u"#")
            return false;
        const bool isLong = !isScript() && quote != u"`" && isNext(quote.repeated(3));
        Frame string{Mode::string, quote.repeated(isLong ? 3 : 1), u"\\"_s, u"${"_s, isLong};
        // An empty escape or interpolation turns that feature off, again because `isNext` rejects
        // it. In scripts, only backtick strings can insert code. Kotlin's long strings have no
        // escapes, and an r directly before a Dart quote, as in `r'\d'`, turns off both.
        if (isScript() && quote == u"`")
            string.spansLines = true;
        else if (isScript())
            string.interpolation.clear();
        else if (m_syntax == Syntax::kotlin && isLong)
            string.escape.clear();
        else if (m_syntax == Syntax::dart && followsWord(u"r") && m_codeEnd == m_at)
            string.escape = string.interpolation = QString();
        enter(string.end.size(), string);
        return true;
    }

    /// In #"…"#, a backslash counts only if as many # follow it.
    bool enterSwiftString()
    {
        QString hashes;
        while (isNext(QString(hashes + u'#')))
            hashes += u'#';
        // Other uses of #, such as `#if`, have no quote after it and stay code.
        if (!isNext(QString(hashes + u'"')))
            return false;
        const bool isLong = isNext(QString(hashes + uR"(""")"_s));
        const QString end = u"\""_s.repeated(isLong ? 3 : 1) + hashes;
        // The opening quotes are as long as the closing ones, so `end.size()` covers them. For
        // `#"a\#(b)"#`, the end is `"#`, the escape `\#`, and the interpolation `\#(`.
        enter(end.size(), {Mode::string, end, u'\\' + hashes, u'\\' + hashes + u'(', isLong});
        return true;
    }

    void inString()
    {
        const Frame& string = m_frames.back();
        // Must be tested before the escape: Swift's `\(` begins with a backslash, and its bracket
        // would be skipped as an escaped character.
        if (isNext(string.interpolation)) {
            take(string.interpolation.size() - 1, Kind::string);
            enter(1, {Mode::code, isNext(u"(") ? u")"_s : u"}"_s});
        } else if (isNext(string.escape)) {
            take(string.escape.size() + 1, Kind::string);
        } else if (isNext(string.end) && !(m_syntax == Syntax::kotlin && string.spansLines && isNext(uR"("""")"))) {
            // Kotlin allows a quote right before the closing three. In `"""a""""`, four quotes
            // follow the a, so one is taken as text, and the next three close the string.
            leave(string.end.size());
        } else if (isNext(u"\n") && !string.spansLines) {
            // The line break itself becomes code, and the lines after an unclosed string are
            // scanned normally.
            leave(1);
        } else {
            take(1, Kind::string);
        }
    }

    bool followsWord(QStringView word) const
    {
        const QStringView code = m_text.first(m_codeEnd);
        // Comparing with the whole code first avoids a lookup at index -1 when the word is at the
        // very start.
        return code.endsWith(word) && (code == word || !isWordCharacter(code[m_codeEnd - word.size() - 1]));
    }

    /// After a value, "/" divides, and "<" compares or opens type arguments.
    bool expectsValue() const
    {
        // "!" counts only before a slash: `!/x/.test(s)` has a regular expression, but in `a! < b`
        // it ends a value.
        return m_codeEnd == 0 || u"([{,;=?:&|"_s.contains(m_text[m_codeEnd - 1]) ||
               m_text.first(m_codeEnd).endsWith(u"=>") || followsWord(u"return") ||
               (isNext(u"/") && m_text[m_codeEnd - 1] == u'!');
    }

    /// The length of the pattern's match at this position, on this line.
    qsizetype lengthOf(const QRegularExpression& pattern) const
    {
        const QStringView rest = m_text.sliced(m_at);
        // On the last line, `indexOf` returns -1, and `left(-1)` keeps the whole rest. Without a
        // match, the length is 0.
        return pattern.match(rest.left(rest.indexOf(u'\n')).toString()).capturedLength();
    }

    bool takeRegularExpression()
    {
        // A slash in a character class doesn't end the literal. `/[/]/g` matches 5 characters; the
        // middle 3 become string, and the g stays code. This way, quotes and brackets in the
        // pattern neither open strings nor count as unpaired.
        static const QRegularExpression literal(uR"(^/(\\.|\[(\\.|[^\]\\])*+\]|[^/\\\[])++/)"_s);
        const qsizetype length = lengthOf(literal);
        if (length == 0)
            return false;
        take(1);
        take(length - 2, Kind::string);
        take(1);
        return true;
    }

    /// Whether a JSX element begins here, and not the type parameters of a function: <T,>(x: T).
    bool isElementNext() const
    {
        // The possessive `*+` keeps the name whole. Otherwise `<Task,>` would pass as `<Tas`,
        // which has no comma after it.
        static const QRegularExpression element(uR"(^<(>|[\p{L}_][\p{L}\w.]*+(?!,| extends |>\(\w+:)))"_s);
        return lengthOf(element) > 0;
    }

    void inTag()
    {
        // Without an escape, a backslash before the quote doesn't keep an attribute's string open.
        if (isNext(u"\"") || isNext(u"'"))
            return enter(1, {.mode = Mode::string, .end = m_text[m_at], .spansLines = true});
        if (isNext(u"{"))
            return enter(1, {Mode::code, u"}"_s});
        if (isNext(u"/>"))
            return leave(2);
        Frame& tag = m_frames.back();
        if (isNext(u">") && tag.mode == Mode::closingTag)
            return leave(1);
        // The tag's own "<" was taken on entry, so the depth counts type arguments only. In the
        // example below, the first ">" brings it from 1 to 0, and the second begins the children.
        if (isNext(u">") && tag.depth == 0)
            tag.mode = Mode::children;
        else
            tag.depth += int(isNext(u"<")) - int(isNext(u">")); // <FlatList<Task> …>
        take(1);
    }

    void inChildren()
    {
        if (isNext(u"</")) {
            m_frames.back().mode = Mode::closingTag;
            take(2);
        } else if (isNext(u"<")) {
            enter(1, {Mode::tag});
        } else if (isNext(u"{")) {
            enter(1, {Mode::code, u"}"_s});
        } else {
            // An apostrophe in running text, as in Don't, ends up here and opens no string.
            take(1, Kind::string);
        }
    }

    const QStringView m_text;
    const Syntax m_syntax;
    std::vector<Kind> m_kinds;
    std::vector<Frame> m_frames = {Frame{}};
    qsizetype m_at = 0;
    qsizetype m_codeEnd = 0; ///< after the last code that isn't whitespace
};
} // namespace

std::vector<CharacterKind> scanCode(QStringView text, Syntax syntax)
{
    return Scanner(text, syntax).scan();
}
