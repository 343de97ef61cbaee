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
        {u"密码是sunflower12吗"_s, 1},
        {u"sunflower12@web.example"_s, 0},
        {u"anna:sunflower12@host"_s, 1},
        {uR"({"body": "Hi,\nsunflower12"})"_s, 1},
    };
    for (const auto& [text, count] : cases)
        EXPECT_EQ(CopiedPasswords::in(text).size(), count) << text.toStdString();
}

// Password managers also generate passwords like these, and store lists of codes.
TEST(CopiedPasswordsTest, FindsPasswordsWithoutDigitsOrLetters)
{
    for (const QString& password : {u"correct horse battery staple"_s, u"Ferris-Unlucky-Starfish"_s, u"kXqPwRtYbnMz"_s,
                                    u"73920184"_s, u"6f3d-21ab\n90ce-77d2"_s}) {
        CopiedPasswords::add(password);
        EXPECT_FALSE(CopiedPasswords::in(u"It's %1."_s.arg(password.section(u'\n', -1))).isEmpty())
            << password.toStdString();
    }
}

// Password managers mark everything that they copy.
TEST(CopiedPasswordsTest, IgnoresWhatOrdinaryTextContains)
{
    for (const QString& text :
         {u"anna"_s, u"Jean-Pierre_Le.Blanc"_s, u"Anna Maria Schmidt"_s, u"12/2028"_s, u"anna85@web.example"_s,
          u"https://web.example/login2"_s, u"Call 5 p.m."_s, u"a1"_s, u"2024"_s}) {
        CopiedPasswords::add(text);
        EXPECT_TRUE(CopiedPasswords::in(u"It's "_s + text).isEmpty()) << text.toStdString();
    }
}
