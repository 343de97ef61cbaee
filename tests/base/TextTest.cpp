#include "base/text/Text.h"

#include <gtest/gtest.h>

TEST(TextTest, CountsAndCutsWhatPeopleSeeAsCharacters)
{
    const QString text = QStringLiteral("ae\u0301👩‍👩‍👧🇩🇪z");
    EXPECT_EQ(characterCount(text), 5);
    EXPECT_EQ(firstCharacters(text, 2), QStringLiteral("ae\u0301"));
    EXPECT_EQ(firstCharacters(text, 3), QStringLiteral("ae\u0301👩‍👩‍👧"));
    EXPECT_EQ(firstCharacters(text, 9), text);
    EXPECT_EQ(firstCharacters(text, 0), QString());
    EXPECT_EQ(characterCount(u""), 0);
}
