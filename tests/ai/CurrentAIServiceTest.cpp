#include "ai/CurrentAIService.h"

#include "ai/AIServiceFactory.h"
#include "ai/AIServiceWrapper.h"
#include "ai/backends/cloud/CloudService.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/secrets/SecretScanningAIService.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
class CurrentAIServiceTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        secrets = new ScriptedSecretStore;
        SecretStore::install(std::unique_ptr<SecretStore>(secrets));
    }

    void choose(AIProvider provider) { Settings::shared().aiProvider.set(int(provider)); }

    /// The provider that answers now that the settings have taken effect, or nothing if there's none.
    std::optional<AIProvider> answering()
    {
        turnEventLoop();
        return current.isAvailable() ? std::optional(current.get()->provider()) : std::nullopt;
    }

    static inline ScriptedSecretStore* secrets;
    CurrentAIService current;
};

/// Asks the model as every feature does.
Task<QString> greet(const CurrentAIService& current)
{
    co_return co_await current.get()->formatText(u"hello anna"_s, {});
}
} // namespace

TEST_F(CurrentAIServiceTest, FallsBackToAnAvailableProvider)
{
    choose(AIProvider::appleIntelligence);
    EXPECT_EQ(answering(), std::nullopt);
    EXPECT_THROW(await(current.get()->formatText(u"text"_s, {})), AIServiceError);

    choose(AIProvider::ollama);
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_TRUE(unwrap<OllamaService>(current.get()));

    choose(AIProvider::anthropic);
    EXPECT_EQ(answering(), std::nullopt);
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::mistral));
    EXPECT_EQ(answering(), AIProvider::mistral);
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::openAI));
    EXPECT_EQ(answering(), AIProvider::openAI);
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::anthropic));
    EXPECT_EQ(answering(), AIProvider::anthropic);
}

TEST_F(CurrentAIServiceTest, WaitsForALockedKeyring)
{
    secrets->secrets = {{u"GroqAPIKey"_s, u"key"_s}, {u"GeminiAPIKey"_s, u"key"_s}};
    secrets->isLocked = true;
    choose(AIProvider::gemini);
    EXPECT_EQ(answering(), std::nullopt);
    await(current.unlock());
    EXPECT_EQ(answering(), AIProvider::gemini);
    secrets->isLocked = true;
    await(current.unlock());
    EXPECT_TRUE(secrets->isLocked) << "shouldn't ask to unlock the keyring unless necessary";
    secrets->isLocked = false;
}

TEST_F(CurrentAIServiceTest, NeverFallsBackFromLocalToCloudModels)
{
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    Settings::shared().ollamaBaseURL.set(u"http://127.0.0.1:9"_s);
    choose(AIProvider::ollama);
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_TRUE(await(current.check()));
    EXPECT_EQ(answering(), AIProvider::ollama);
}

TEST_F(CurrentAIServiceTest, EnablesSecretScanningForCloudModels)
{
    const auto isSearched = [this] {
        const auto tracking = std::dynamic_pointer_cast<AIServiceWrapper>(current.get());
        return tracking && std::dynamic_pointer_cast<SecretScanningAIService>(tracking->wrapped());
    };
    HttpServer server;
    server.answer("/api/tags", R"({"models": [{"name": "office:latest", "remote_host": "https://ollama.com:443"}]})");
    Settings::shared().ollamaBaseURL.set(server.url());
    Settings::shared().ollamaModel.set(u"office"_s);
    choose(AIProvider::ollama);
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_FALSE(isSearched());
    EXPECT_FALSE(await(current.check()));
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_TRUE(isSearched());
    Settings::shared().ollamaModel.set(u"llama3.2"_s);
}

TEST_F(CurrentAIServiceTest, WithholdsUnscannedTextFromCloudModels)
{
    HttpServer server; // Ollama starts after Quorin, so Quorin hasn't seen its list of models
    server.answer("/api/show", R"({"remote_host": "https://ollama.com:443"})");
    server.answer("/api/generate", R"({"response": "Hello, Anna.", "done": true})");
    Settings::shared().ollamaBaseURL.set(server.url());
    Settings::shared().ollamaModel.set(u"assistant"_s);
    choose(AIProvider::ollama);
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_THROW(await(greet(current)), AIServiceError);
    EXPECT_EQ(server.requests().size(), 1);
    EXPECT_EQ(answering(), AIProvider::ollama);
    EXPECT_EQ(await(greet(current)), u"Hello, Anna."_s);
    Settings::shared().ollamaModel.set(u"llama3.2"_s);
}

TEST_F(CurrentAIServiceTest, FallsBackOnlyIfTheChosenProviderRefuses)
{
    HttpServer chosen;
    const HttpServer proxy; // where requests to the other vendor end up
    qputenv("https_proxy", proxy.url().toUtf8());
    AIServiceFactory::setRemoteComputer({[address = chosen.url()] {
                                             CloudVendor vendor = cloudVendor(AIProvider::openAI);
                                             vendor.address = address;
                                             vendor.firstRetryPause = 1ms;
                                             return std::make_shared<CloudService>(vendor, u"key"_s, u"model"_s);
                                         },
                                         {}});
    for (const AIProviderInfo& info : aiProviders)
        await(Settings::shared().setApiKey({}, info.provider));
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    choose(AIProvider::quorinRemote);

    chosen.answer("/v1/models/model", "{}", 503);
    EXPECT_TRUE(await(current.check()));
    chosen.answer("/v1/models/model", R"({"error": {"details": [{"violations": [{"quotaId": "RequestsPerDay"}]}]}})",
                  429);
    EXPECT_TRUE(await(current.check()));
    EXPECT_EQ(proxy.requests().size(), 0);
    chosen.answer("/v1/models/model", "{}", 401);
    secrets->isLocked = true;
    EXPECT_TRUE(await(current.check()));
    secrets->isLocked = false;
    EXPECT_TRUE(await(current.check()));
    EXPECT_EQ(proxy.requests().at(0).path, "api.groq.com:443");
}

TEST_F(CurrentAIServiceTest, FinishesRequestsAfterSwitchingModels)
{
    HttpServer server;
    HttpServer::Answer& answer = server.on("/api/generate");
    Settings::shared().ollamaBaseURL.set(server.url());
    Settings::shared().judgeEnabled.set(true);
    choose(AIProvider::ollama);
    EXPECT_EQ(answering(), AIProvider::ollama);
    Task<QString> greeting = greet(current);
    ASSERT_TRUE(server.waitForRequests(2));

    choose(AIProvider::mistral);
    EXPECT_NE(answering(), AIProvider::ollama);
    answer.send(R"({"response": "Hello, Anna.", "done": true})").finish();
    EXPECT_EQ(await(std::move(greeting)), u"Hello, Anna."_s);
    Settings::shared().judgeEnabled.set(false);
}
