#include "ai/prompts/ToneStyle.h"

#include <gtest/gtest.h>

TEST(ToneStyleTest, FindsTonesByStoredName)
{
    for (const ToneStyleInfo& info : toneStyles) {
        EXPECT_EQ(toneStyleFrom(info.name), info.tone);
        EXPECT_EQ(localizedName(info.tone), info.name.toString());
    }
    EXPECT_EQ(toneStyleFrom(u"auto"), std::nullopt);
}
