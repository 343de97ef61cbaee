/*
 * Checks that an introduction is removed together with the speaker's label before it, while
 * similar text stays whole.
 */
#include "ui/markdown/CleanAIResponse.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(CleanAIResponseTest, RemovesOnlyIntroductions)
{
    // A label alone isn't enough, as in "A: excellent", and an introduction needs a colon on its
    // own line: the one in "Note: big" comes too late.
    const std::pair<QString, QString> cases[] = {
        {u" A: Sure, here's a concise answer to your question: Paris "_s, u"Paris"_s},
        {u"assistant: Here is a brief response: Paris\nAI: no"_s, u"Paris\nAI: no"_s},
        {u"Answer: Paris"_s, u"Answer: Paris"_s},
        {u"A: excellent\nB: good"_s, u"A: excellent\nB: good"_s},
        {u"Sure, here's a short answer to that\nParis. Note: big"_s,
         u"Sure, here's a short answer to that\nParis. Note: big"_s},
        {u"Here's a response that works"_s, u"Here's a response that works"_s},
    };
    for (const auto& [response, expected] : cases)
        EXPECT_EQ(cleanAIResponse(response), expected);
}
