#include "platform/linux/x11/TypedText.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(TypedTextTest, OnlyAWordIsFollowedByASpace)
{
    const std::pair<QString, bool> cases[] = {
        {u"I think that"_s, true},
        {u"I think that "_s, false},
        {u"Dear Anna,"_s, true},
        {u"Dear Anna,\r"_s, false},
        {u"at 5"_s, true},
        {u"the parcel ("_s, false},
        {u"the parcel (a big one)"_s, true},
        {u"She said \""_s, false},
        {u"She said \"yes\""_s, true},
        {u"Er sagte „ja“"_s, true},
        {u"l'"_s, false},
        {u"self-"_s, false},
        {u"on Monday –"_s, true},
        {u"and/"_s, false},
        {u"anna@"_s, false},
        {u"สวัสดี"_s, false},
        {u"안녕"_s, true},
    };
    for (const auto& [text, needsSpace] : cases)
        EXPECT_EQ(TypedText(text).needsSpace(), needsSpace) << text.toStdString();
}
