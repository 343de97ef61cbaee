#include "ai/Prompt.h"
#include "base/Error.h"
#include "support/Await.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
Task<QString> ready(QString prompt)
{
    co_return prompt;
}

PromptEnricher adds(ContextBlock block, QString text)
{
    return {block, [text](const QString& prompt, const PromptRequest&) { return ready(text + prompt); }};
}

QString finished(QList<ContextBlock> blocks)
{
    return await(finishedPrompt({u"the question"_s, {.appType = TextFormat::rawPrompt}, AIProvider::ollama, u"phi"_s},
                                std::move(blocks)));
}
} // namespace

TEST(PromptTest, ReadsScreenThenMemoryThenKnowledgeThenTheRequest)
{
    PromptEnrichers::set({adds(ContextBlock::screen, u"[screen]"_s), adds(ContextBlock::knowledge, u"[knowledge]"_s),
                          adds(ContextBlock::memory, u"[memory]"_s)});
    EXPECT_EQ(finished({ContextBlock::knowledge, ContextBlock::memory, ContextBlock::screen}),
              u"[screen][memory][knowledge]the question"_s);
    EXPECT_EQ(finished({ContextBlock::knowledge}), u"[knowledge]the question"_s);
    EXPECT_EQ(finished({}), u"the question"_s);
}
