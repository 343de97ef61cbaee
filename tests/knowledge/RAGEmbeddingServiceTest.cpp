/*
 * Checks which embedding model the service picks and how it behaves when Ollama refuses, fails, is
 * busy or hangs. The fixture points the shared settings to its scripted server, and tests that
 * need odd timing replace that URL with their own HttpServer. The number passed to the constructor
 * sets how long the service waits before it tries again after a failure: with 0 it does so at
 * once, with 1'000'000 not within a test.
 */
#include "knowledge/RAGEmbeddingService.h"

#include "config/Settings.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedOllama.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
class RAGEmbeddingServiceTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { desktop = install<Desktop, ScriptedDesktop>(); }

    RAGEmbeddingServiceTest() { Settings::shared().ollamaBaseURL.set(ollama.server.url()); }

    // Failures are expected to arrive as an empty optional, not as an exception.
    static bool embeds(RAGEmbeddingService& service)
    {
        return await(service.embedQuery(u"hello"_s, u"nomic-embed-text"_s)).has_value();
    }

    static inline ScriptedDesktop* desktop;
    ScriptedOllama ollama;
};
} // namespace

TEST_F(RAGEmbeddingServiceTest, PrefersTheCurrentEmbeddingModel)
{
    // Installed models are separated by spaces. A model in use wins if it is still installed, and
    // otherwise nomic-embed-text comes before the others. The tag ":latest" is preferred to "v1.5"
    // and left out of the result. A model with the tag "cloud" is passed over even when it is in
    // use.
    const struct
    {
        QString installed;
        std::optional<QString> inUse;
        QString chosen;
    } cases[] = {
        {u"mxbai-embed-large:latest nomic-embed-text:latest"_s, {}, u"nomic-embed-text"_s},
        {u"nomic-embed-text:v1.5 all-minilm:latest"_s, {}, u"nomic-embed-text:v1.5"_s},
        {u"nomic-embed-text:v1.5 nomic-embed-text:latest"_s, {}, u"nomic-embed-text"_s},
        {u"nomic-embed-text:latest all-minilm:latest"_s, u"all-minilm"_s, u"all-minilm"_s},
        {u"mxbai-embed-large:latest"_s, u"all-minilm"_s, u"mxbai-embed-large"_s},
        {u"llama3.2:latest"_s, {}, {}},
        {u"nomic-embed-text:cloud all-minilm:latest"_s, u"nomic-embed-text:cloud"_s, u"all-minilm"_s},
    };
    RAGEmbeddingService service;
    for (const auto& [installed, inUse, chosen] : cases) {
        ollama.models = installed.split(u' ');
        // If no model is suitable, the default EmbeddingModel supplies an empty name, which equals
        // the empty `chosen`.
        EXPECT_EQ(await(service.selectBestProvider(inUse)).value_or(EmbeddingModel()).name, chosen);
        EXPECT_EQ(service.lacksModel(), chosen.isEmpty());
    }
}

TEST_F(RAGEmbeddingServiceTest, ChoosesModelsByDesktopLanguage)
{
    // Only bge-m3 is described as able to embed. Any other model that the service asks about here
    // looks like a chat model.
    ollama.server.answer("/api/show", [](const HttpServer::Request& request) -> QByteArray {
        return R"({"model_info": {"general.architecture": "a", "a.context_length": 512}, "capabilities": [")" +
               QByteArray(request.body.contains("bge-m3") ? "embedding" : "completion") + "\"]}";
    });
    // With both installed, English gets all-minilm and Japanese gets bge-m3. Either language makes
    // do with the other model if it is the only one for embedding.
    const struct
    {
        QString language;
        QString installed;
        QString chosen;
    } cases[] = {
        {u"en-US"_s, u"llama3.2:latest bge-m3:latest"_s, u"bge-m3:latest"_s},
        {u"en-US"_s, u"bge-m3:latest all-minilm:latest"_s, u"all-minilm"_s},
        {u"ja-JP"_s, u"all-minilm:latest bge-m3:latest"_s, u"bge-m3:latest"_s},
        {u"ja-JP"_s, u"llama3.2:latest all-minilm:latest"_s, u"all-minilm"_s},
    };
    RAGEmbeddingService service;
    for (const auto& [language, installed, chosen] : cases) {
        desktop->languages = {language};
        ollama.models = installed.split(u' ');
        EXPECT_EQ(await(service.selectBestProvider({})).value_or(EmbeddingModel()).name, chosen);
    }
    // The desktop is shared by the whole suite.
    desktop->languages = {u"en-US"_s};
}

TEST_F(RAGEmbeddingServiceTest, ChecksForInstalledModelsAgainAfterADelay)
{
    RAGEmbeddingService eager(0);
    RAGEmbeddingService patient(1'000'000);
    // A vector from another model can't be compared with the query.
    const QStringList later = std::exchange(ollama.models, {u"all-minilm:latest"_s});
    EXPECT_FALSE(embeds(eager));
    EXPECT_FALSE(embeds(patient));

    ollama.models = later;
    EXPECT_TRUE(embeds(eager));
    // An unchanged number of requests shows that the patient service answered from memory, without
    // looking for the model again.
    const size_t requests = ollama.server.requests().size();
    EXPECT_FALSE(embeds(patient));
    EXPECT_EQ(ollama.server.requests().size(), requests);
}

TEST_F(RAGEmbeddingServiceTest, PausesAfterOutagesButNotRefusals)
{
    RAGEmbeddingService service(1'000'000);
    // The first round ends with a refusal, and the second can embed at once. The web page in the
    // second round counts as an outage, so the check after the loop fails although the server
    // answers properly again.
    for (const QByteArray answer : {ScriptedOllama::refusal, ScriptedOllama::webPage}) {
        EXPECT_TRUE(embeds(service));
        ollama.vectorReply = [answer](const QString&) { return answer; };
        EXPECT_FALSE(embeds(service));
        ollama.vectorReply = [](const QString&) { return QByteArray(); };
    }
    EXPECT_FALSE(embeds(service));
}

TEST_F(RAGEmbeddingServiceTest, GivesUpQuicklyOnAnUnreachableComputer)
{
    RAGEmbeddingService service(1'000'000);
    // After this success the service knows a model, so it could ask for a vector right away at the
    // new address.
    EXPECT_TRUE(embeds(service));
    HttpServer vanished;
    // These paths accept requests but never answer them.
    vanished.on("/api/tags");
    vanished.on("/api/embeddings");
    Settings::shared().ollamaBaseURL.set(
        vanished.url().replace(u"127.0.0.1"_s, u"[::ffff:127.0.0.1]"_s)); // counts as another computer
    EXPECT_FALSE(embeds(service));
    EXPECT_FALSE(await(service.isReachable({})));
    // The second call sent nothing, because the failure of the first is remembered.
    ASSERT_EQ(vanished.requests().size(), 1U);
    EXPECT_EQ(vanished.requests().front().path, "/api/tags"); // a request for a vector would wait for half a minute
}

TEST_F(RAGEmbeddingServiceTest, RetriesWhenOllamaIsBusy)
{
    HttpServer busy;
    // The first request gets the error and the next one the vector, so success means that embed()
    // has tried again.
    busy.answer("/api/embeddings", R"({"error": "server busy, please try again.  maximum pending requests exceeded"})",
                503);
    busy.answer("/api/embeddings", R"({"embedding": [1]})");
    Settings::shared().ollamaBaseURL.set(busy.url());
    EXPECT_TRUE(await(RAGEmbeddingService::embed(u"hello"_s, {u"all-minilm"_s, 1}, 1ms, {})));
}

TEST_F(RAGEmbeddingServiceTest, CanBeCanceledWhileOllamaHangs)
{
    HttpServer silent;
    silent.answer("/api/tags", R"({"models": [{"name": "all-minilm:latest"}]})");
    silent.on("/api/embeddings");
    Settings::shared().ollamaBaseURL.set(silent.url());
    RAGEmbeddingService service;
    std::stop_source stop;
    auto query = service.embedQuery(u"hello"_s, {}, {}, stop.get_token());
    // The first request lists the models and the second asks for the vector. Waiting for both
    // makes sure that the cancellation comes while the latter hangs.
    ASSERT_TRUE(silent.waitForRequests(2));
    stop.request_stop();
    EXPECT_TRUE(waitUntil([&] { return query.isReady(); }));
    // A canceled query says nothing about which models are installed.
    EXPECT_FALSE(service.lacksModel());
}
