#include "ai/prompts/AnswerLength.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(AnswerLengthTest, LeavesRoomForATextThatWasOnlyNamed)
{
    const QString name = u"packing list"_s;
    EXPECT_GT(AnswerLength::of(name, {.mayNameText = true}), 1000);
    EXPECT_LT(AnswerLength::of(name, {}), 200); // a model that gets stuck stops soon
}
