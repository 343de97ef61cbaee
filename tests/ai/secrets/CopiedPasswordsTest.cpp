#include "ai/secrets/CopiedPasswords.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(CopiedPasswordsTest, FindsThemAsWholeWords)
{
    CopiedPasswords::add(u" sunflower12\n"_s);
    CopiedPasswords::add(u"!moon&light"_s);
    const std::pair<QString, int> cases[] = {
        {u"sunflower12"_s, 1},
        {u"Wi-Fi: \"sunflower12\", or (!moon&light)."_s, 2},
        {u"sunflower123, Sunflower12, thesunflower12, moon&light"_s, 0},
    };
    for (const auto& [text, count] : cases)
        EXPECT_EQ(CopiedPasswords::in(text).size(), count) << text.toStdString();
}

// Password managers mark everything that they copy.
TEST(CopiedPasswordsTest, IgnoresWhatOrdinaryTextContains)
{
    for (const QString& text : {u"anna"_s, u"anna.schmidt"_s, u"anna85@web.example"_s, u"https://web.example/login2"_s,
                                u"Call 5 p.m."_s, u"a1"_s, u"2024"_s}) {
        CopiedPasswords::add(text);
        EXPECT_TRUE(CopiedPasswords::in(u"It's "_s + text).isEmpty()) << text.toStdString();
    }
}
