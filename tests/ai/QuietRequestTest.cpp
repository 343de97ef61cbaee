#include "ai/QuietRequest.h"

#include "ai/backends/ollama/OllamaQueue.h"
#include "base/Json.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
struct QuietRequestTest : testing::Test
{
    HttpServer server;

    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }
    QuietRequestTest() { useModel(server); }
};
} // namespace

TEST_F(QuietRequestTest, GivesWayToTheUser)
{
    QuietRequest::pause = 200ms;
    const FormattingContext raw{.appType = TextFormat::rawPrompt};
    const auto questions = [&] {
        return std::ranges::count(server.requests(), "/api/generate", &HttpServer::Request::path);
    };

    server.on("/api/generate"); // the model is still writing
    server.answer("/api/generate", R"({"response": "Sea", "done": true})");
    Task<QString> title = QuietRequest::formatText(CurrentAIService::shared().get(), u"Name this chat"_s, raw);
    ASSERT_TRUE(waitUntil([&] { return questions() == 1; }));
    OllamaQueue::shared().noteUse(); // the user starts to dictate
    EXPECT_TRUE(staysSo([&] { return questions() == 1; }, 100ms));
    EXPECT_EQ(await(std::move(title)), u"Sea"_s);
}

TEST_F(QuietRequestTest, DoesNotLoadAReplacedModel)
{
    server.answer("/api/generate", R"({"response": "Sea", "done": true})");
    QuietRequest::pause = 100ms;
    OllamaQueue::shared().noteUse();
    Task<QString> title = QuietRequest::formatText(CurrentAIService::shared().get(), u"Name this chat"_s, {});
    Settings::shared().ollamaModel.set(u"gemma3"_s);
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    EXPECT_EQ(await(std::move(title)), u"Sea"_s);
    EXPECT_EQ(Json::parseObject(server.requests().back().body)[u"model"], u"gemma3"_s);
}
