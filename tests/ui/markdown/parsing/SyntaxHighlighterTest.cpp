#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include <gtest/gtest.h>
#include <QString>

using namespace Qt::StringLiterals;

TEST(SyntaxHighlighterTest, FindsTokens)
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
    for (const auto& [code, expected] : cases) {
        QStringList found;
        for (const auto& [start, length, token] : SyntaxHighlighter::spans(code))
            found.append(code.sliced(start, length) + u':' + u"snkc"_s[int(token)]);
        EXPECT_EQ(found.join(u' ').toStdString(), expected.toStdString());
    }
}
