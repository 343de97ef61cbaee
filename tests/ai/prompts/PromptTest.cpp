#include "ai/prompts/Prompt.h"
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
    return {block,
            [text](const QString& prompt, const PromptRequest&, std::stop_token) { return ready(text + prompt); }};
}

QString finished(QList<ContextBlock> blocks, AIProvider provider = AIProvider::ollama)
{
    return await(
        finishedPrompt({u"the question"_s, {.appType = TextFormat::rawPrompt}, provider, u"phi"_s}, std::move(blocks)));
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

TEST(PromptTest, GoesWithoutTheBlockThatFails)
{
    const auto fails = [](const QString&, const PromptRequest&, std::stop_token) -> Task<QString> {
        throw Error(u"no index"_s);
        co_return {};
    };
    const auto losesTheOthers = [](const QString&, const PromptRequest&, std::stop_token) {
        return ready(u"[screen]"_s);
    };
    PromptEnrichers::set({{ContextBlock::knowledge, fails},
                          adds(ContextBlock::memory, u"[memory]"_s),
                          {ContextBlock::screen, losesTheOthers}});
    EXPECT_EQ(finished({ContextBlock::knowledge, ContextBlock::memory, ContextBlock::screen}),
              u"[memory]the question"_s);
}

TEST(PromptTest, KeepsBackgroundApartFromTheInstruction)
{
    PromptEnrichers::set({adds(ContextBlock::screen, u"[screen]"_s)});
    const PromptRequest request{u"hello"_s, {.appType = TextFormat::notes}, AIProvider::ollama, u"phi"_s};
    const QString bare = await(finishedPrompt(request, {}));
    const QString enriched = await(finishedPrompt(request, {ContextBlock::screen}));
    EXPECT_TRUE(enriched.startsWith(u"[screen]The information above"_s));
    EXPECT_TRUE(enriched.endsWith(bare));
    EXPECT_FALSE(bare.contains(u"information above"_s));
}

TEST(PromptTest, ABlockWithASecretStaysOnThisMachine)
{
    using enum ContextBlock;
    const QString key = u"[key AKIAIOSFODNN7EXAMPLE]"_s;
    PromptEnrichers::set({adds(knowledge, key), adds(memory, u"[memory]"_s)});
    EXPECT_EQ(finished({knowledge, memory}, AIProvider::openAI), u"[memory]the question"_s);
    EXPECT_EQ(finished({knowledge, memory}, AIProvider::ollama), u"[memory]"_s + key + u"the question"_s);
}
