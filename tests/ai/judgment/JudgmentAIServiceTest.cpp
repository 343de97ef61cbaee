/*
 * Checks a service that has a second model judge an answer before the caller gets it. Scripted
 * models play both parts, and ask() joins them for one question and gives back the text or lets
 * the error through. The judge is handed over as a function that returns a task, so a test can
 * also supply no judge or a search that fails. The settings are shared by the whole process, so
 * the fixture turns judging on for chat before each test.
 */
#include "ai/judgment/JudgmentAIService.h"

#include "ai/backends/ollama/OllamaService.h"
#include "ai/judgment/JudgmentError.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ScriptedModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

std::shared_ptr<ScriptedModel> says(const QString& answer)
{
    return std::make_shared<ScriptedModel>(
        [answer] { return AIReply{.text = answer, .inputTokens = 3, .outputTokens = 4}; });
}

Task<std::shared_ptr<AIService>> readyJudge(std::shared_ptr<AIService> judge)
{
    co_return judge;
}

// The unreachable co_return makes this a coroutine. Without it the error would leave the call
// itself instead of the task that is awaited.
Task<std::shared_ptr<AIService>> keyringLocked()
{
    throw Error(u"keyring locked"_s);
    co_return std::shared_ptr<AIService>();
}

JudgmentAIService::FindJudge always(std::shared_ptr<AIService> judge)
{
    // The lambda isn't a coroutine itself, because its captures would go away with it while a task
    // might still run. readyJudge() takes the judge by value, so the task holds its own pointer.
    return [judge] { return readyJudge(judge); };
}

QString ask(const QString& answer, JudgmentAIService::FindJudge findJudge,
            std::optional<JudgmentPath> path = JudgmentPath::chat, std::stop_token stop = {})
{
    JudgmentAIService service(says(answer), std::move(findJudge));
    return await(service.reply(u"question"_s, {.judgmentPath = path}, stop)).text;
}

class JudgmentAIServiceTest : public testing::Test
{
protected:
    // ChecksOnlySelectedFeatures switches judging off and leaves it so; setting both values here
    // keeps the tests independent of their order.
    void SetUp() override
    {
        Settings::shared().judgeEnabled.set(true);
        Settings::shared().judgePathChat.set(true);
    }
};

} // namespace

TEST_F(JudgmentAIServiceTest, ReturnsOnlyApprovedAnswers)
{
    // The caller gets the answer whole, but the judge reads it without the thinking: in its
    // prompt, the text after "VERIFY:" begins right at "Use flushNow()."
    const QString answer = u"<think>Hm.</think>Use flushNow()."_s;
    const auto approving = says(uR"({"verdict":"approved"})"_s);
    EXPECT_EQ(ask(answer, always(approving)), answer);
    ASSERT_EQ(approving->prompts.size(), 1);
    EXPECT_TRUE(approving->prompts.first().contains(u"VERIFY:\nUse flushNow().\n---"_s));

    // "Well." contains no verdict at all. It has to block the answer just like a clear rejection.
    for (const QString& reply : {uR"({"verdict":"rejected"})"_s, uR"({"verdict":"uncertain"})"_s, u"Well."_s}) {
        SCOPED_TRACE(reply.toStdString());
        try {
            ask(answer, always(says(reply)));
            ADD_FAILURE() << "returned a rejected answer";
        } catch (const JudgmentError& error) {
            EXPECT_EQ(error.result.originalPrompt, u"question"_s);
            EXPECT_EQ(error.result.primaryOutput, u"Use flushNow()."_s);
            // Both models report 4 output tokens, so a sum of the two would show up as 8.
            EXPECT_EQ(error.reply.outputTokens, 4);
        }
    }
}

TEST_F(JudgmentAIServiceTest, TellsTheJudgeAboutHiddenNotes)
{
    // The provider is the judge's. If the judge was never asked, value(0) is an empty string and
    // the result is false.
    const auto isTold = [](AIProvider provider, Background background) {
        const auto judge =
            std::make_shared<ScriptedModel>([] { return AIReply{uR"({"verdict":"approved"})"_s}; }, provider);
        JudgmentAIService service(says(u"answer"_s), always(judge));
        await(service.reply(u"request"_s, {.background = background, .judgmentPath = JudgmentPath::chat}, {}));
        return judge->prompts.value(0).contains(u"private notes");
    };
    EXPECT_FALSE(isTold(AIProvider::openAI, Background::knowledge)) << "there are no notes";
    Settings::shared().ragEnabled.set(true);
    EXPECT_TRUE(isTold(AIProvider::openAI, Background::knowledge));
    EXPECT_FALSE(isTold(AIProvider::ollama, Background::knowledge)) << "a local judge can read the notes";
    EXPECT_FALSE(isTold(AIProvider::openAI, Background::none));
    // Notes are switched off first, so that the next result depends on learned facts alone. Both
    // settings end up off because later tests share them.
    Settings::shared().ragEnabled.set(false);
    Settings::shared().userMemoryEnabled.set(true);
    EXPECT_TRUE(isTold(AIProvider::ollama, Background::personal)) << "judges never see learned facts";
    Settings::shared().userMemoryEnabled.set(false);
}

TEST_F(JudgmentAIServiceTest, SharesKnowledgeWithTheJudge)
{
    const auto judge = says(uR"({"verdict":"approved"})"_s);
    JudgmentAIService service(says(u"answer"_s), always(judge));
    // Each case holds the caller's context, then the background and the subject the judge should
    // get. Personal background is narrowed to knowledge. Without subjects the request itself
    // becomes the subject, while a given one such as "order" is kept.
    const std::tuple<FormattingContext, Background, QString> cases[] = {
        {{.judgmentPath = JudgmentPath::chat}, Background::none, u"request"_s},
        {{.background = Background::personal, .judgmentPath = JudgmentPath::chat}, Background::knowledge, u"request"_s},
        {{.background = Background::code, .subjects = {u"order"_s}, .judgmentPath = JudgmentPath::chat},
         Background::code,
         u"order"_s},
    };
    for (const auto& [context, background, subject] : cases) {
        await(service.reply(u"request"_s, context, {}));
        EXPECT_EQ(judge->contexts.last().background, background);
        EXPECT_EQ(judge->contexts.last().subjects, QStringList{subject});
    }
}

TEST_F(JudgmentAIServiceTest, ChecksOnlySelectedFeatures)
{
    // This judge would turn every checked answer into an error, so an answer that comes back
    // wasn't held up by it. The cases are no feature, a feature that SetUp() doesn't enable, a
    // blank answer and judging switched off.
    const auto rejecting = says(uR"({"verdict":"rejected"})"_s);
    EXPECT_EQ(ask(u"answer"_s, always(rejecting), std::nullopt), u"answer"_s);
    EXPECT_EQ(ask(u"answer"_s, always(rejecting), JudgmentPath::rewrite), u"answer"_s);
    EXPECT_EQ(ask(u" \n"_s, always(rejecting)), u" \n"_s);
    Settings::shared().judgeEnabled.set(false);
    EXPECT_EQ(ask(u"answer"_s, always(rejecting)), u"answer"_s);
    // Rules out that the judge was asked and its verdict then ignored.
    EXPECT_EQ(rejecting->prompts, QStringList());
}

TEST_F(JudgmentAIServiceTest, ContinuesWithoutAJudge)
{
    // The return type must be spelled out, since a body that only throws would make the lambda
    // return void.
    const auto failing = std::make_shared<ScriptedModel>(
        []() -> AIReply { throw AIServiceError(AIServiceError::Kind::rateLimit, u"too many requests"_s); });
    EXPECT_EQ(ask(u"answer"_s, always(failing)), u"answer"_s);
    EXPECT_EQ(ask(u"answer"_s, always(nullptr)), u"answer"_s);
    EXPECT_EQ(ask(u"answer"_s, keyringLocked), u"answer"_s);

    // A user who cancels while the judge is reading doesn't want an answer anymore.
    std::stop_source stop;
    // The stop is requested before the error is thrown, so the token already tells this failure
    // apart from the rate limit above, after which the answer is still returned.
    const auto cancelled = std::make_shared<ScriptedModel>([&]() -> AIReply {
        stop.request_stop();
        throw AIServiceError(AIServiceError::Kind::cancelled, u"cancelled"_s);
    });
    EXPECT_THROW(ask(u"answer"_s, always(cancelled), JudgmentPath::chat, stop.get_token()), AIServiceError);
}

TEST_F(JudgmentAIServiceTest, DoesNotStreamUncheckedAnswers)
{
    HttpServer server;
    server.answer("/api/generate", R"({"response": "Green.", "done": true})");
    JudgmentAIService service(std::make_shared<OllamaService>(server.url(), u"llama3.2"_s),
                              always(says(uR"({"verdict":"rejected"})"_s)));
    QString shown;
    const auto show = [&shown](const QString& piece) { shown += piece; };

    // The rejected answer must not leak through the callback either, so nothing may be shown
    // before the verdict.
    EXPECT_THROW(await(service.streamAnswer(u"The sky?"_s, {.judgmentPath = JudgmentPath::chat}, show)), JudgmentError);
    EXPECT_EQ(shown, QString());
    // No path is given here, so the same rejecting judge has no say and the text reaches the
    // callback.
    EXPECT_EQ(await(service.streamAnswer(u"Grass?"_s, {}, show)).text, u"Green."_s);
    EXPECT_EQ(shown, u"Green."_s);
}
