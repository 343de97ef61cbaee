#include "ai/ModelPreparation.h"

#include "ai/backends/ollama/OllamaService.h"
#include "ai/prompts/Instruction.h"
#include "base/Json.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
struct ModelPreparationTest : testing::Test
{
    HttpServer server;
    const FormattingContext context{.appType = TextFormat::message};
    const QByteArray hi = R"({"response": "Hi", "done": true})";

    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    ModelPreparationTest()
    {
        answer("/api/show", "{}");
        answer("/api/ps", R"({"models": [{"name": "llama3.2:latest"}, {"name": "nomic-embed-text"}]})");
        useModel(server);
    }

    /// Closes the connection, so that a test can see whether an unanswered request was canceled.
    void answer(const QByteArray& path, const QByteArray& body)
    {
        server.answer(path, body, 200, {{"Connection", "close"}});
    }

    QList<QJsonObject> questions() const
    {
        QList<QJsonObject> questions;
        for (const HttpServer::Request& request : server.requests()) {
            if (request.path == "/api/generate")
                questions << Json::parseObject(request.body);
        }
        return questions;
    }
    bool waitForQuestions(qsizetype count) const
    {
        return waitUntil([&] { return questions().size() == count; });
    }
    void begin(const QString& beginning = {}) const
    {
        ModelPreparation::begin([&] { return ModelPreparation::ExpectedRequest{context, beginning}; });
    }
    static Task<QString> ask(FormattingContext context)
    {
        return CurrentAIService::shared().get()->formatText(u"see you at eight"_s, std::move(context));
    }
};
} // namespace

TEST_F(ModelPreparationTest, LoadsTheModelAndLetsItReadTheInstructions)
{
    answer("/api/generate", hi);
    begin(beginningOfInstruction(context));
    ASSERT_TRUE(waitForQuestions(2));
    EXPECT_EQ(await(ask(context)), u"Hi"_s);

    const QList<QJsonObject> sent = questions();
    EXPECT_FALSE(sent[0].contains(u"prompt"));
    EXPECT_EQ(sent[1][u"options"][u"num_predict"], 1);
    EXPECT_TRUE(sent[2][u"prompt"].toString().startsWith(sent[1][u"prompt"].toString()));
    for (const QJsonObject& question : sent)
        EXPECT_EQ(question[u"options"][u"num_ctx"], 8192) << "a different length would reload the model";
}

TEST_F(ModelPreparationTest, NeverDelaysARequest)
{
    answer("/api/generate", hi);
    server.on("/api/generate"); // still reading
    answer("/api/generate", hi);
    begin(u"Other instructions"_s);
    ASSERT_TRUE(waitForQuestions(2));
    EXPECT_EQ(await(ask(context)), u"Hi"_s);
    EXPECT_TRUE(server.waitUntilDisconnected()) << "Ollama would finish reading first";

    HttpServer::Answer& loading = server.on("/api/generate");
    answer("/api/generate", hi);
    begin(u"Other instructions"_s);
    ASSERT_TRUE(waitForQuestions(4));
    Task<QString> reply = ask(context);
    ASSERT_TRUE(waitForQuestions(5));
    loading.send("{}").finish();
    EXPECT_EQ(await(std::move(reply)), u"Hi"_s);
    turnEventLoop();
    EXPECT_EQ(questions().size(), 5);
}

TEST_F(ModelPreparationTest, StopsLoadingWhenTheUserCancels)
{
    server.on("/api/generate");
    begin();
    ASSERT_TRUE(waitForQuestions(1));
    ModelPreparation::cancel();
    EXPECT_TRUE(server.waitUntilDisconnected());
}

TEST_F(ModelPreparationTest, OnlyReplacesModelsThatQuorinHasLoaded)
{
    HttpServer shared;
    shared.answer("/api/ps", R"({"models": [{"name": "mixtral:latest"}]})");
    shared.answer("/api/generate", hi);
    useModel(shared);
    begin();
    ASSERT_TRUE(shared.waitForRequests(2));
    EXPECT_TRUE(staysSo([&] { return shared.requests().back().path == "/api/ps"; }, 50ms));

    OllamaService mixtral(shared.url(), u"mixtral"_s);
    await(mixtral.formatText(u"Hi"_s, context));
    begin();
    EXPECT_TRUE(waitUntil([&] { return shared.requests().back().body.contains("llama3.2"); }));
}
