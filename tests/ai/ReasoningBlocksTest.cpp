#include "ai/ReasoningBlocks.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ReasoningBlocksTest, RemovesReasoningFromAnswers)
{
    const QString longThought = u"Hm. "_s.repeated(500'000);
    const struct
    {
        QString reply;
        QString answer;
        QString userText = {};
    } cases[] = {
        {u"<think>\nFrench?\n</think>\n\nBonjour\n"_s, u"Bonjour"_s},
        {u"<THINK>a</THINK>\n<think>b</think>One <think>c</think>two"_s, u"One <think>c</think>two"_s},
        {u"<think>a</think>\n<think>cut off"_s, u""_s},
        {u"French?\nYes.\n</think>\n\nBonjour"_s, u"Bonjour"_s},
        {u"The tag </think> ends a thought."_s, u"The tag </think> ends a thought."_s},
        {u"The tag <think> opens a thought."_s, u"The tag <think> opens a thought."_s},
        {u"<think>a</think>\n\n    return b\n"_s, u"    return b"_s},
        {u"<think>a</think> Yes."_s, u"Yes."_s},
        {u"<think>"_s + longThought + u"</think>Done"_s, u"Done"_s},
        {u"<think>Fix it.</think><think>a</think>\nb"_s, u"<think>a</think>\nb"_s, u"<think>a</think>\nbb"_s},
        {u"<think>a</think>\nb"_s, u"<think>a</think>\nb"_s, u"<think>a</think>\nbb"_s},
        {u"Cut at:\n</think>\nb"_s, u"Cut at:\n</think>\nb"_s, u"cut at:\n</think>\nb"_s},
    };
    for (const auto& [reply, answer, userText] : cases)
        EXPECT_EQ(withoutReasoning(reply, userText), answer) << reply.first(10).toStdString();
}
