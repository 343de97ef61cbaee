#include "ai/ReasoningBlocks.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ReasoningBlocksTest, LeavesTheAnswerAlone)
{
    const QString longThought = u"Hm. "_s.repeated(500'000);
    const struct
    {
        QString reply;
        QString answer;
    } cases[] = {
        {u"<think>\nFrench?\n</think>\n\nBonjour\n"_s, u"Bonjour"_s},
        {u"<THINK>a</THINK>One <think>b</think>two"_s, u"One two"_s},
        {u"<think>a</think>\n<think>cut off"_s, u""_s},
        {u"French?\nYes.\n</think>\n\nBonjour"_s, u"Bonjour"_s},
        {u"The tag </think> ends a thought."_s, u"The tag </think> ends a thought."_s},
        {u"The tag <think> opens a thought."_s, u"The tag <think> opens a thought."_s},
        {u"<think>a</think>\n\n    return b\n"_s, u"    return b"_s},
        {u"<think>a</think> Yes."_s, u"Yes."_s},
        {u"<think>"_s + longThought + u"</think>Done"_s, u"Done"_s},
    };
    for (const auto& [reply, answer] : cases)
        EXPECT_EQ(withoutReasoning(reply), answer) << reply.first(10).toStdString();
}
