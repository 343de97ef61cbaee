/*
 * Parses Markdown and writes the result in a compact notation, so that a whole document can be
 * compared with one string. One helper writes styled text, and the other writes a line for each
 * block and uses the first for its text and cells. The tests go from styles and links within a
 * line to nested blocks, then to code without fences, whose indentation has to survive, and last
 * to text parsed with isRich off, where few marks count.
 */
#include "ui/markdown/parsing/MarkdownParser.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

/// Writes bold text as <b>, and so on, and links as <address|text>.
QString written(const StyledText& text)
{
    QString result;
    // A run lists all of its styles itself instead of lying inside another run. So italic text
    // with a bold word in the middle gives three runs, each of them italic.
    for (const auto& [text, style] : text) {
        QString piece = text;
        // The order decides the nesting: each style is wrapped around those before it, so code is
        // innermost and bold outermost.
        const std::pair<bool, QString> styles[] = {
            {style.isCode, u"code"_s}, {style.isStruck, u"s"_s}, {style.isItalic, u"i"_s}, {style.isBold, u"b"_s}};
        for (const auto& [isSet, name] : styles)
            if (isSet)
                piece = u"<%1>%2</%1>"_s.arg(name, piece);
        // Both values have to be passed in one call. With two calls in a row, the second would
        // take the %2 of an address that contains %2F for its placeholder.
        result += style.link.isEmpty() ? piece : u"<%1|%2>"_s.arg(style.link.toString(), piece);
    }
    return result;
}

/// Writes one line per block, with its kind, depth, and content.
QString written(const QList<MarkdownBlock>& blocks)
{
    QStringList lines;
    for (const MarkdownBlock& block : blocks) {
        // Looked up by the number of the kind, so the words have to keep the order of the enum.
        static const QStringList kinds{u"text"_s, u"heading"_s, u"item"_s, u"rule"_s, u"code"_s, u"table"_s};
        // One sign for each level, with quotes first. Only the depths are shown, so a quote in a
        // list looks the same as a list in a quote.
        QString line = QString(block.quoteDepth, u'>') + QString(block.listDepth, u'-') + kinds[int(block.kind)];
        // Empty parts are skipped along with their space, so an item without text is just its
        // depth, kind and marker.
        for (const QString& part : {block.marker, block.language, block.code, written(block.text)})
            if (!part.isEmpty())
                line += u' ' + part;
        // Rows aren't separated, so an empty cell shows as a bar with nothing after it. In the
        // last table of the block test, a row of three cells under a header of two gives the
        // header an empty third cell, hence the two bars between b and c.
        for (const QList<StyledText>& row : block.rows)
            for (const StyledText& cell : row)
                line += u'|' + written(cell);
        // Keeps each block on one line, whether its breaks are line feeds or line separators. A
        // slash in the text looks the same as a break, so "a/" at the end of a line becomes "a//".
        lines.append(line.replace(u'\n', u'/').replace(QChar::LineSeparator, u'/'));
    }
    return lines.join(u'\n');
}

} // namespace

// A mark counts only where it reads as formatting. The asterisks in 5*3*2 and the underscores in
// __init__ stay as typed, while Chinese text may turn bold without a space next to the marks.
// Marks that are never closed stay too.
TEST(MarkdownParserTest, ParsesInlineStyles)
{
    // Entities are decoded only once, so an escaped ampersand followed by "lt;" doesn't become a
    // less-than sign. Links to javascript: and file: addresses keep their text but lose the link.
    // In bare addresses, a comma or closing parenthesis that follows stays outside, and
    // backslashes before marks are dropped, though not within code.
    const std::pair<QString, QString> cases[] = {
        {u"a **b** *c* ***d*** ~~e~~ `f*g*`"_s, u"a <b>b</b> <i>c</i> <b><i>d</i></b> <s>e</s> <code>f*g*</code>"_s},
        {u"_Try **again**._"_s, u"<i>Try </i><b><i>again</i></b><i>.</i>"_s},
        {u"**open `and *open"_s, u"**open `and *open"_s},
        {u"``a`b`` c"_s, u"<code>a`b</code> c"_s},
        {u"a\\*b &nbsp;&#x41;&amp;lt; <b>*c*</b>"_s, u"a*b \u00A0A&lt; <b><i>c</i></b>"_s},

        // these aren't formatting marks
        {u"5 * 3 * 2, 5*3*2, x**2 + y**2, a*b*c, (a+b)*(c+d)*e"_s,
         u"5 * 3 * 2, 5*3*2, x**2 + y**2, a*b*c, (a+b)*(c+d)*e"_s},
        {u"a/**/*.b, **/*.c, d/**/*.e, **f/**."_s, u"a/**/*.b, **/*.c, d/**/*.e, <b>f/</b>."_s},
        {u"a ** b, d_e_f, __init__, 3~5, (~6), (~7)"_s, u"a ** b, d_e_f, __init__, 3~5, (~6), (~7)"_s},

        // marks without a space next to them
        {u"**注意：**请用**“引号”**和**`a`**。"_s, u"<b>注意：</b>请用<b>“引号”</b>和<b><code>a</code></b>。"_s},

        {u"[**a**](https://x.org/b_(c)?d*e*f) [d](mailto:e@f.g \"h\") <https://i.j/~k/~l>"_s,
         u"<https://x.org/b_(c)?d*e*f|<b>a</b>> <mailto:e@f.g|d> <https://i.j/~k/~l|https://i.j/~k/~l>"_s},
        {u"[a](javascript:b) [c](file:///d) [e] (f)"_s, u"a c [e] (f)"_s},
        {u"`[a](https://b.c)`"_s, u"<code>[a](https://b.c)</code>"_s},

        // addresses that aren't marked as links
        {u"See https://a.b/c_d_e/__init__.py~2, \"https://a.b/c\"; **www.a.b**. `https://a.b`"_s,
         u"See <https://a.b/c_d_e/__init__.py~2|https://a.b/c_d_e/__init__.py~2>, \"<https://a.b/c|https://a.b/c>\"; "
         u"<http://www.a.b|<b>www.a.b</b>>. <code>https://a.b</code>"_s},
        {u"见https://a.b/c。**然后** https://a.b/Köln"_s,
         u"见<https://a.b/c|https://a.b/c>。<b>然后</b> <https://a.b/Köln|https://a.b/Köln>"_s},
        {u"https://a.b/\\_c\\_/\\~d \\_e `https://a.b/\\_`"_s,
         u"<https://a.b/_c_/~d|https://a.b/_c_/~d> _e <code>https://a.b/\\_</code>"_s},
        {u"'*' as in https://*.a.b, http://c:80, [d](http://e:80)"_s,
         u"'*' as in https://*.a.b, http://c:80, <http://e:80|d>"_s},
        {u"[a](https://b.c/d–e“f) e@f.gh, qt@6.4.2"_s, u"<https://b.c/d–e“f|a> <mailto:e@f.gh|e@f.gh>, qt@6.4.2"_s},
        {u"e_f@g.service.gov.uk, a邮e@f.gh即 <e@f.gh> `e@f.gh`"_s,
         u"<mailto:e_f@g.service.gov.uk|e_f@g.service.gov.uk>, a邮<mailto:e@f.gh|e@f.gh>即 <mailto:e@f.gh|e@f.gh> "
         u"<code>e@f.gh</code>"_s},
        {u"eü.d@f.gh o'e@f.gh **a@b1.service**. c@1.2.3-rc.de git@f.gh:i/j https://k:e@f.gh/"_s,
         u"eü.d@f.gh o'e@f.gh <b>a@b1.service</b>. c@1.2.3-rc.de git@f.gh:i/j https://k:e@f.gh/"_s},
        {u"(https://a.b/c), [https://a.b/c?d=%2F] https://a.b,c,d"_s,
         u"(<https://a.b/c|https://a.b/c>), [<https://a.b/c?d=%2F|https://a.b/c?d=%2F>] <https://a.b|https://a.b>,c,d"_s},
    };
    // The fixed prefix also checks that each line gives a single block of text, without depth or
    // marker.
    for (const auto& [line, expected] : cases)
        EXPECT_EQ(written(parseMarkdown(line, {})).toStdString(), "text " + expected.toStdString());
    // Here, some versions of md4c end more spans than they have started.
    EXPECT_TRUE(written(parseMarkdown(u"a [](=**) b** c"_s, {})).startsWith(u"text a  b"));
}

// Bullets are a filled dot at the first level and a hollow one below it. Numbers count on when
// they repeat but are kept when they jump, so 1, 1, 5, 4 becomes 1, 2, 5, 4. Within a paragraph,
// "14." doesn't start a list, and a line of dashes below it is a rule, not the mark of a heading.
TEST(MarkdownParserTest, ParsesBlockElements)
{
    // Half of a surrogate pair, as remains when text is cut within an emoji. It can't be encoded
    // in UTF-8, so the expected text makes the same round trip to contain the same replacement.
    const QString half = u"d"_s + QChar(0xD83D);
    // A fence without content disappears, as after "python", but "git status" behind a fence is
    // kept. A fence that is never closed runs to the end of the text or of the quote around it.
    // The line of 10,000 styled words, 40,000 characters in all, comes out as code with its marks
    // unparsed, while the lines around it remain text.
    const std::pair<QString, QString> cases[] = {
        {u"# **A**\n##### b\n#c\n\nd"_s, u"heading <b>A</b>\nheading b\ntext #c\ntext d"_s},
        {u"a\n---\n> b\n> > c\n```\n```"_s, u"text a\nrule\n>text b\n>>text c"_s},
        {u" \n\n"_s, {}},

        {u"- a\n  b\n  - c\n\n  d\n\ne"_s, u"-item • a/b\n--item ◦ c\n-text d\ntext e"_s},
        {u"**a**\n    * b\n        * c\n\n    * d"_s, u"text <b>a</b>\n-item • b\n--item ◦ c\n-item • d"_s},
        {u"1. a\n  - b\n10. c\n   - d"_s, u"-item 1. a\n--item ◦ b\n-item 10. c\n--item ◦ d"_s},
        {u"1. a\n  > b\n\n   c\n> d\ne"_s, u"-item 1. a\n>-text b\n-text c\n>text d/e"_s},
        {u"- > a\n- # b\n- [c]: https://d.e"_s,
         u"-item •\n>-text a\n-item • <b>b</b>\n-item • [c]: <https://d.e|https://d.e>"_s},
        {u"1. a\n1. b\n5. c\n4. **d**"_s, u"-item 1. a\n-item 2. b\n-item 5. c\n-item 4. <b>d</b>"_s},
        {u"a\n14. b\nc"_s, u"text a/14. b/c"_s},
        {u"1969. a\n   - b\n\n   c"_s, u"-item 1969. a\n--item ◦ b\n-text c"_s},
        {u"- a\n\t- b\n\t\t- c\n\t```\n\td\n\t\te\n\t```\n- f"_s,
         u"-item • a\n--item ◦ b\n---item ◦ c\n-code d/\te\n-item • f"_s},
        {u"1. a\nb\n2. c\n   - d"_s, u"-item 1. a/b\n-item 2. c\n--item ◦ d"_s},

        {u"1.   a\n   ```cpp\n   b\n     c\n   ```\n2) d"_s, u"-item 1. a\n-code cpp b/  c\n-item 2) d"_s},
        {u"1. a\n   ```\nb\n  c\n   ```\n2. d"_s, u"-item 1. a\n-code b/  c\n-item 2. d"_s},
        {u"1. ```sh\n   a\n   ```\n2. b\n\nc"_s, u"-item 1.\n-code sh a\n-item 2. b\ntext c"_s},
        {u"- Run: ```\n  a\n  ```\nb"_s, u"-item • Run:\n-code a\ntext b"_s},
        {u"- Code begins with ```\n\nb"_s, u"-item • Code begins with ```\ntext b"_s},
        {u"a\n```\n\n  b\n``` c\n"_s, u"text a\ncode   b/``` c"_s},
        {u"~~~\na\n```\n~~~\nb"_s, u"code a/```\ntext b"_s},
        {u"> ```\n> a\nb"_s, u">code a\ntext b"_s},
        {u"```git status\n```\n```python\n```"_s, u"code git status"_s},
        {u"a\n"_s + u"*b* "_s.repeated(10'000) + u"\nc"_s,
         u"text a\ncode "_s + u"*b* "_s.repeated(10'000) + u"\ntext c"_s},

        // a link's address with a title, and half a character
        {u"[a]: https://b.c\n  \"e\"\n\n[a][a] "_s + half,
         u"text <https://b.c|a> "_s + QString::fromUtf8(half.toUtf8())},

        {u"a\n|a|b|\n|-|:-:|\n|`c|d`|e|\n|`g\\|h`|i<br>j\n|k|\nl"_s,
         u"text a\ntable|a|b|<code>c|d</code>|e|<code>g|h</code>|i/j|k|\ntext l"_s},
        {u"|a|b|\n|--|--|\n|c|d|e|"_s, u"table|a|b||c|d|e"_s},
    };
    for (const auto& [markdown, expected] : cases)
        EXPECT_EQ(written(parseMarkdown(markdown, {})).toStdString(), expected.toStdString()) << markdown.toStdString();
}

// Lines that look like code but have no fence stay text and keep their leading spaces, even where
// Markdown would see a list, a comment's "#" as a heading, or an indented block.
TEST(MarkdownParserTest, PreservesTheIndentationOfUnfencedCode)
{
    // The context decides: the indented "- c: d" below a key stays text, while "- d" below
    // ordinary words starts a list. Within an item, the indentation counts from the item's own
    // text, so of the five spaces before "b" three are dropped and two remain.
    const std::pair<QString, QString> cases[] = {
        {u"def a(b):\n    # c\n    return b\n\n    d"_s, u"text def a(b):/    # c/    return b\ntext     d"_s},
        {u"a:\n  b:\n  - c: d\n    e: f"_s, u"text a:/  b:/  - c: d/    e: f"_s},
        {u"- a: b\n  c:\n    - d\n\n  e: f\n- g: h\n  i: j"_s,
         u"text - a: b/  c:/    - d\ntext   e: f/- g: h/  i: j"_s},
        {u"a b\n  c\n  - d"_s, u"text a b/  c\n-item • d"_s},
        {u"a/\n├── b/\n│   └── c\n`-- d\n    `-- e"_s, u"text a//├── b//│   └── c/`-- d/    `-- e"_s},
        {u"1. a:\n   {\n     \"b\": 1\n   }"_s, u"-item 1. a:/{/  \"b\": 1/}"_s},
        {u"a \\\n  --b \"c\" \\\n  <d>\n\te"_s, u"text a \\/  --b \"c\" \\/  <d>/\te"_s},
        {u"a:\n\n    b\n      c"_s, u"text a:\ncode b/  c"_s},
        {u"      a\n   b\nc"_s, u"text       a/   b/c"_s},
    };
    for (const auto& [markdown, expected] : cases)
        EXPECT_EQ(written(parseMarkdown(markdown, {})).toStdString(), expected.toStdString());
}

// With isRich off, headings, bullets, bold text and code are still recognized, but italics,
// numbered lists, rules and links are not.
TEST(MarkdownParserTest, LeavesPlainTextMostlyUnchanged)
{
    // The indented bullet isn't nested either: it ends the list and begins a block of plain text
    // with the lines after it.
    EXPECT_EQ(written(parseMarkdown(u"# a\n- **b** *c*\n  - d\n1. e\n---\n[f](https://g.h)"_s, {.isRich = false})),
              u"heading a\n-item • <b>b</b> *c*\ntext   - d/1. e/---/[f](https://g.h)"_s);
    // Backslashes, entities and quote marks stay as typed, and the indented last line is text with
    // its four spaces, not a code block.
    EXPECT_EQ(written(parseMarkdown(u"**a\\b** `c_d` <e> &lt;\n> f\n+ g\n\n    h"_s, {.isRich = false})),
              u"text <b>a\\b</b> <code>c_d</code> <e> &lt;/> f/+ g\ntext     h"_s);
}
