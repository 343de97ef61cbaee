#include "ai/prompts/RewriteAction.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(RewriteActionTest, CombinesTheInstructionAndText)
{
    EXPECT_EQ(
        RewriteAction::buildRewritePrompt(u"Helo %1\n"_s, RewriteAction::fixGrammar),
        u"Fix all grammar, spelling, and punctuation errors in the following text. Preserve the original tone "
        "and meaning.\n\nText to rewrite:\nHelo %1\n\n\nKeep the language of the text, unless told otherwise above. "
        "Return ONLY the rewritten text, nothing else."_s);
    EXPECT_EQ(
        RewriteAction::buildRewritePrompt(u"Hello"_s, {RewriteAction::custom, u"As a pirate"_s}),
        u"As a pirate\n\nText to rewrite:\nHello\n\nKeep the language of the text, unless told otherwise above. Return "
        "ONLY the rewritten text, nothing else."_s);
    for (const RewriteActionInfo& action : rewriteActions)
        EXPECT_EQ(RewriteAction(action.kind).name(), action.name.toString());
}
