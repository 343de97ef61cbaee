#include "platform/linux/x11/TypedText.h"

#include <gtest/gtest.h>
#include <QString>

TEST(TypedTextTest, OnlyAWordIsFollowedByASpace)
{
    const std::pair<const char32_t*, bool> cases[] = {
        {U"I think that", true},
        {U"I think that ", false},
        {U"Dear Anna,", true},
        {U"Dear Anna,\r", false},
        {U"at 5", true},
        {U"the parcel (", false},
        {U"the parcel (a big one)", true},
        {U"She said \"", false},
        {U"She said \"yes\"", true},
        {U"Er sagte „ja“", true},
        {U"l'", false},
        {U"self-", false},
        {U"on Monday –", true},
        {U"and/", false},
        {U"anna@", false},
        {U"สวัสดี", false},
        {U"안녕", true},
    };
    for (const auto& [text, needsSpace] : cases) {
        TypedText typed;
        for (const char32_t* character = text; *character; ++character)
            typed.add(*character);
        EXPECT_EQ(typed.needsSpace(), needsSpace) << QString::fromUcs4(text).toStdString();
    }
}
