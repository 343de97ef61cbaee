/*
 * Finds strings, numbers, keywords and comments in snippets, and checks that a letter or an
 * address isn't taken for code.
 */
#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(SyntaxHighlighterTest, RecognizesTokens)
{
    // The same word can go either way: "let" is a keyword before "x1 =", but not in the letter to
    // Anna.
    const std::pair<QString, QString> cases[] = {
        {u"let x1 = 4.2 // if 1"_s, u"let:k 4.2:n // if 1:c"_s},
        {u"x = 1 # note\n#include <a>\na#b"_s, u"1:n # note:c #include <a>:c"_s},
        {u"print(\"if \\\" 1\") functions"_s, u"\"if \\\" 1\":s"_s},
        {u"f(don't say 'no'\nit's \"open\nif"_s, u"'no':s if:k"_s},
        {u"open(https://a.b/var 0x1F"_s, {}},
        {u"Hi Anna,\n\nlet me know if it isn't 'in' the mail for 2 days."_s, {}},
    };
    for (const auto& [code, expected] : cases) {
        QStringList spans; // each token with the first letter of its kind
        // The letters follow the order of the token kinds, and joining them checks the order of
        // the spans as well.
        for (const auto& [start, length, token] : SyntaxHighlighter::spans(code))
            spans.append(code.sliced(start, length) + u':' + u"snkc"_s[int(token)]);
        EXPECT_EQ(spans.join(u' ').toStdString(), expected.toStdString());
    }
}
