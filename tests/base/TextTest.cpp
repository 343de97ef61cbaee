/*
 * Checks text functions with characters that simple code gets wrong.
 */
#include "base/text/Text.h"

#include <gtest/gtest.h>

TEST(TextTest, CountsAndCutsVisibleCharacters)
{
    // Five visible characters: a, e with a combining accent, a family of three joined emojis, a
    // flag of two code points, and z.
    const QString text = QStringLiteral("ae\u0301👩‍👩‍👧🇩🇪z");
    EXPECT_EQ(characterCount(text), 5);
    EXPECT_EQ(firstCharacters(text, 2), QStringLiteral("ae\u0301"));
    EXPECT_EQ(firstCharacters(text, 3), QStringLiteral("ae\u0301👩‍👩‍👧"));
    EXPECT_EQ(firstCharacters(text, 9), text);
    EXPECT_EQ(firstCharacters(text, 0), QString());
    EXPECT_EQ(characterCount(u""), 0);
}

TEST(TextTest, SupportsTurkishCasingAndForeignPunctuation)
{
    using namespace Qt::StringLiterals;
    for (const QString& other : {u"iris"_s, u"IRIS"_s, u"İRİS"_s, u"ırıs"_s, u"I\u0307ris"_s}) {
        EXPECT_EQ(caseFolded(other), u"iris"_s) << other.toStdString();
        EXPECT_TRUE(containsIgnoringCase(u"Dr. İris Işık"_s, other)) << other.toStdString();
    }
    EXPECT_FALSE(containsIgnoringCase(u"Dr. İris"_s, u"Irma"_s));
    EXPECT_EQ(inLowerCase(u"İlaç Listesi"_s), u"ilaç listesi"_s);
    EXPECT_EQ(inLowerCase(u"Işık"_s), u"işık"_s);
    // A semicolon is a question mark after Greek text, but not after "int x".
    for (const QString& question : {u"Why?"_s, u"なぜ？"_s, u"لماذا؟ "_s, u"Γιατί;"_s, u"Γιατί\u037E"_s})
        EXPECT_TRUE(endsInQuestionMark(question)) << question.toStdString();
    for (const QString& other : {u"Why? Because."_s, u"int x;"_s, QString()})
        EXPECT_FALSE(endsInQuestionMark(other)) << other.toStdString();
}
