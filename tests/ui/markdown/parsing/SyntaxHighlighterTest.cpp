#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include <gtest/gtest.h>
#include <QString>

using namespace Qt::StringLiterals;

namespace {
/// Each token with the first letter of its kind.
std::string colored(const QString& code, const QString& language = {})
{
    QStringList spans;
    for (const auto& [start, length, token] : SyntaxHighlighter::spans(code, language))
        spans.append(code.sliced(start, length) + u':' + u"snkc"_s[int(token)]);
    return spans.join(u' ').toStdString();
}
} // namespace

TEST(SyntaxHighlighterTest, RecognizesTokens)
{
    const std::pair<QString, QString> cases[] = {
        {u"let x1 = 42 // if 1"_s, u"let:k 42:n // if 1:c"_s},
        {u"x = 1 # note\n#include <a>\na#b"_s, u"1:n # note:c #include <a>:c"_s},
        {u"print(\"if \\\" 1\") functions"_s, u"\"if \\\" 1\":s"_s},
        {u"don't say 'no'\nit's \"open\nif"_s, u"'no':s if:k"_s},
        {u"\"a\\\"b 'c' 1\n\"d\""_s, u"'c':s 1:n \"d\":s"_s},
        {u"\"_\\"_s.repeated(1'000'000) + u" if"_s, u"if:k"_s}, // takes an hour if each quote looks for its end
        {u"open https://a.b/var 0x1F"_s, {}},
    };
    for (const auto& [code, expected] : cases)
        EXPECT_EQ(colored(code), expected.toStdString());
}

TEST(SyntaxHighlighterTest, RecognizesEachLanguagesComments)
{
    const struct
    {
        QString language;
        QString code;
        QString expected;
    } cases[] = {
        {u"py"_s, u"a = b // 2 # half"_s, u"2:n # half:c"_s},
        {{}, u"def half(b):\n    return b // 2"_s, u"def:k return:k 2:n"_s},
        {u"css"_s, u"#top { color: #fff }"_s, {}},
        {u"SQL"_s, u"a #> b -- for 'c'"_s, u"-- for 'c':c"_s},
        {u"rust"_s, u"#[test]\nfn a<'a>(b: &'a str) { '\\n' 'x' }"_s, u"'\\n':s 'x':s"_s},
        {u"c++"_s, u"#include <a>\n1'000'000; // for"_s, u"#include <a>:c 1:n 000:n 000:n // for:c"_s},
        {u"python"_s, u"b'if' + 'it'"_s, u"'if':s 'it':s"_s},
    };
    for (const auto& [language, code, expected] : cases)
        EXPECT_EQ(colored(code, language), expected.toStdString());
}

TEST(SyntaxHighlighterTest, IgnoresPlainText)
{
    const QString letter = u"Hi Anna,\n\nI'm sorry for the delay, it's 'in' the mail. Let me know if it isn't.\n"_s;
    for (const QString& text : {letter, u"Subject: Reise\n\nIch hätte gern 2 'Karten' (für uns).\n"_s})
        EXPECT_EQ(colored(text), "");
    EXPECT_EQ(colored(u"buy 'milk'"_s, u"text"_s), "");
    EXPECT_NE(colored(u"docker build -t app:2 ."_s), "");
    EXPECT_NE(colored(u"/**\n This is a sentence of four words.\n */\nlet a = 'b';"_s), "");
}
