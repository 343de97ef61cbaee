/*
 * Follows the list of models from a stored key and a local Ollama server, then chooses among them.
 * The order matters: the last choice made decides what is still listed once the server is gone.
 */
#include "ai/models/ModelChoices.h"

#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ModelChoicesTest, ListsUsableModelsAndReportsChanges)
{
    auto secrets = std::make_unique<ScriptedSecretStore>();
    // Groq is the one vendor with a key, so no other appears in the list.
    secrets->secrets = {{u"GroqAPIKey"_s, u"key"_s}};
    SecretStore::install(std::move(secrets));
    Settings& settings = Settings::shared();
    HttpServer server;
    server.answer("/api/tags", R"({"models": [{"name": "llama3.2"}, {"name": "qwen3:8b"}]})");
    settings.ollamaBaseURL.set(server.url());

    const ModelChoice groq{AIProvider::groq};
    const ModelChoice llama{AIProvider::ollama, u"llama3.2"_s};
    const ModelChoice qwen{AIProvider::ollama, u"qwen3:8b"_s};
    EXPECT_EQ(await(ModelChoices::all()), (QList{groq, llama, qwen}));

    int changes = 0;
    QObject::connect(&settings, &Settings::aiProviderChanged, [&] { ++changes; });
    // The numbers are running totals. Choosing groq or qwen a second time announces nothing, so
    // five steps make three changes.
    const std::pair<ModelChoice, int> steps[] = {{groq, 1}, {groq, 1}, {llama, 2}, {qwen, 3}, {qwen, 3}};
    for (const auto& [choice, announced] : steps) {
        ModelChoices::choose(choice);
        EXPECT_EQ(ModelChoices::current(), choice);
        EXPECT_EQ(changes, announced);
    }

    // Ollama can't be asked for its models at this address. The current choice, qwen, stays in the
    // list, but llama disappears.
    settings.ollamaBaseURL.set(u"http://127.0.0.1:9"_s);
    EXPECT_EQ(await(ModelChoices::all()), (QList{groq, qwen}));
}
