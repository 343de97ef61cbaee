/*
 * Tests the Ollama service against a scripted server that plays back JSON lines, errors, pauses
 * and silence. The fixture answers the lookups of model details and installed models, and each
 * test adds what /api/generate should say. Answers are used in order, and the last one serves any
 * further requests. A first request for a model is preceded by a lookup of its details, so the
 * numbers of requests include it. The context length is remembered for each server and model
 * outside the service objects, which is why several tests create new services and still see
 * earlier lengths.
 */
#include "ai/backends/ollama/OllamaService.h"
#include "ai/backends/ollama/OllamaContext.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/prompts/Prompt.h"
#include "base/Json.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ReservedPort.h"
#include "ui/labels/WaitReason.h"

#include <gmock/gmock.h>
#include <QJsonArray>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// The context length of 131072 is the most that the service may request for a model. The
// capability "thinking" matters too, since the requests are expected to switch thinking on or off.
constexpr auto modelFacts = R"({"model_info": {"general.architecture": "llama", "llama.context_length": 131072},
    "capabilities": ["completion", "thinking"]})";
// Ends a reply: it adds no text but carries the token counts. The line break belongs to it because
// the stream is read line by line.
constexpr auto lastLine = R"({"response": "", "done": true, "done_reason": "stop", "prompt_eval_count": 26, )"
                          R"("eval_count": 9})"
                          "\n";

// Takes both strings by value so that the coroutine owns them. The lambda that calls it, and the
// prompt passed to that lambda by reference, may be gone before the coroutine ends.
Task<QString> prependedMark(QString mark, QString prompt)
{
    co_return mark + prompt;
}

PromptEnricher enricherAdding(ContextBlock block, QString mark)
{
    return {block, [mark](const QString& prompt, const PromptRequest&, std::stop_token) {
                return prependedMark(mark, prompt);
            }};
}

/// A server with the model llama3.2.
struct OllamaServiceTest : testing::Test
{
    HttpServer server;
    // The server has to be declared before the service, which needs its address here. The slash at
    // the end checks that paths are still joined correctly, since the answers are registered for
    // /api and not //api.
    OllamaService service{server.url() + u'/', u"llama3.2"_s};
    FormattingContext raw{.appType = TextFormat::rawPrompt, .background = Background::personal};

    // Enrichers are global, so each test sets them anew, whatever the one before left behind. The
    // entry without a name in the list of models has to be skipped, and "llama3.2" has to match
    // "llama3.2:latest".
    OllamaServiceTest()
    {
        PromptEnrichers::set({enricherAdding(ContextBlock::knowledge, u"[knowledge]"_s),
                              enricherAdding(ContextBlock::memory, u"[memory]"_s),
                              enricherAdding(ContextBlock::screen, u"[screen]"_s)});
        server.answer("/api/show", modelFacts);
        server.answer("/api/tags", R"({"models": [{"name": "qwen3:8b"}, {"size": 1}, {"name": "llama3.2:latest"}]})");
    }

    /// The complete prompt for "Hello".
    QString promptWith(QList<ContextBlock> blocks) const
    {
        // Builds the expected prompt with finishedPrompt(), so the tests check which blocks were
        // added without repeating the wording around them.
        return await(finishedPrompt({u"Hello"_s, raw, AIProvider::ollama, u"llama3.2"_s}, std::move(blocks))).text;
    }

    QJsonObject lastRequest() const { return Json::parseObject(server.requests().back().body); }
    // Gives 0 if the request has no context length, which doesn't match any expected value.
    int contextLength() const { return lastRequest()[u"options"][u"num_ctx"].toInt(); }
};

// Joins the pieces until the stream reports its end with an empty optional. The service is held by
// reference and must outlive the task, while the context is copied.
Task<QString> readWholeStream(OllamaService& service, FormattingContext context, std::stop_token stop = {})
{
    OllamaStream stream = co_await service.streamText(u"Hello"_s, context, stop);
    QString text;
    while (const std::optional<QString> piece = co_await stream.piece())
        text += *piece;
    co_return text;
}

/// The error that ends the task. The test fails if there's none.
template <typename T> AIServiceError errorOf(Task<T> task)
{
    try {
        await(std::move(task));
    } catch (const AIServiceError& error) {
        return error;
    }
    ADD_FAILURE() << "no error";
    // This kind equals none of the expected ones, so the caller's comparison fails as well.
    return {Kind(-1), {}};
}
} // namespace

TEST_F(OllamaServiceTest, ReturnsTheReplyAndTokenCounts)
{
    // The second send ends within a line, after "morn", so the service has to keep the rest until
    // the line is complete. Text in the field "thinking" is left out, but <think> tags within the
    // response are part of the text and stay.
    server.on("/api/generate")
        .send("{\"response\": \"\", \"thinking\": \"They greet me.\", \"done\": false}\n")
        .send("{\"response\": \"<think>Well</think> Good \", \"done\": false}\n{\"response\": \"morn")
        .send("ing\", \"done\": false}\n")
        .send(lastLine)
        .finish();
    const AIReply reply = await(service.reply(u"Hello"_s, raw, {}));
    EXPECT_EQ(reply.text, u"<think>Well</think> Good morning"_s);
    EXPECT_EQ(reply.inputTokens, 26);
    EXPECT_EQ(reply.outputTokens, 9);

    // With truncate and shift turned off, Ollama reports a prompt that doesn't fit instead of
    // silently dropping a part of it. The service relies on that error to choose a longer context.
    const QJsonObject expected{
        {u"model"_s, u"llama3.2"_s},
        {u"prompt"_s, promptWith({ContextBlock::knowledge, ContextBlock::memory, ContextBlock::screen})},
        {u"stream"_s, true},
        {u"keep_alive"_s, u"5m"_s},
        {u"truncate"_s, false},
        {u"shift"_s, false},
        {u"think"_s, false},
        {u"options"_s, QJsonObject{{u"temperature"_s, 0.3}, {u"num_predict"_s, 6144}, {u"num_ctx"_s, 8192}}}};
    // Compares formatted text because a failure then shows the two requests in a readable form.
    EXPECT_EQ(Json::pretty(lastRequest()), Json::pretty(expected));
}

TEST_F(OllamaServiceTest, StreamsTextAsItArrives)
{
    // The two bytes of "ü" are split between this send and the next. Decoding each chunk on its
    // own would damage the character, so bytes have to be collected up to the end of the line.
    HttpServer::Answer& answer = server.on("/api/generate").send("{\"response\": \"Gr\xc3");
    answer.send("\xbc\xc3\x9f\", \"done\": false}\n");
    OllamaStream stream = await(service.streamText(u"Hello"_s, raw));
    EXPECT_EQ(await(stream.piece()), u"Grüß"_s);
    // Streamed text gets only the knowledge block, whereas reply() adds memory and screen too.
    EXPECT_EQ(lastRequest()[u"prompt"], promptWith({ContextBlock::knowledge}));

    // Two lines that arrive together must still come out as two pieces, in order.
    answer.send("{\"response\": \"e\", \"done\": false}\n{\"response\": \"!\", \"done\": false}\n");
    EXPECT_EQ(await(stream.piece()), u"e"_s);
    EXPECT_EQ(await(stream.piece()), u"!"_s);
    answer.send(lastLine).finish();
    EXPECT_EQ(await(stream.piece()), std::nullopt);
}

TEST_F(OllamaServiceTest, CancelsDroppedOrStoppedStreams)
{
    server.on("/api/generate").send("{\"response\": \"one\", \"done\": false}\n");
    // The optional makes it possible to destroy the stream while a task still waits for its next
    // piece.
    std::optional<OllamaStream> stream = await(service.streamText(u"Hello"_s, raw));
    EXPECT_EQ(await(stream->piece()), u"one"_s);
    Task<std::optional<QString>> waiting = stream->piece();
    stream.reset();
    // The waiting task outlives its stream and has to end with an error. It must neither hang nor
    // touch the destroyed stream.
    EXPECT_EQ(errorOf(std::move(waiting)).kind, Kind::cancelled);
    EXPECT_TRUE(server.waitUntilDisconnected());

    std::stop_source stop;
    Task<QString> reading = readWholeStream(service, raw, stop.get_token());
    // Three requests are the lookup of the model and the two streams, so the second stream has
    // reached the server when it's stopped.
    EXPECT_TRUE(server.waitForRequests(3));
    stop.request_stop();
    EXPECT_EQ(errorOf(std::move(reading)).kind, Kind::cancelled);
    EXPECT_TRUE(server.waitUntilDisconnected());
}

TEST_F(OllamaServiceTest, AdjustsTheContextLengthToThePrompt)
{
    server.answer("/api/generate", "{\"response\": \"Hi\", \"done\": true}");
    // Creates a new service for each call, so a length that carries over can't come from the
    // service object.
    const auto contextFor = [&](const QString& model, qsizetype promptSize) {
        OllamaService otherService(server.url(), model);
        await(otherService.formatText(QString(promptSize, u'x'), raw));
        return contextLength();
    };
    EXPECT_EQ(contextFor(u"llama3.1"_s, 100), 8192);
    EXPECT_EQ(contextFor(u"llama3.1"_s, 12'000), 8192);
    // The length grows in steps of 8192: 40,000 characters lead to 24576, which is 3 × 8192. The
    // following short prompt keeps that length, and a million characters are limited to the 131072
    // that the model supports.
    EXPECT_EQ(contextFor(u"llama3.1"_s, 40'000), 24576);
    EXPECT_EQ(contextFor(u"llama3.1"_s, 100), 24576) << "a different length would reload the model";
    EXPECT_EQ(contextFor(u"llama3.1"_s, 1'000'000), 131072);
    // Five prompts and one lookup of the model's details.
    EXPECT_EQ(server.requests().size(), 6u) << "should look up each model only once";
}

TEST_F(OllamaServiceTest, ResetsContextLengthAfterUnloading)
{
    const auto lengthFor = [](qsizetype tokens, std::chrono::milliseconds keepAlive) {
        return OllamaContext::length(u"server"_s, u"model"_s, {}, tokens, 8192, keepAlive);
    };
    EXPECT_EQ(lengthFor(40'000, 1h), 40'960);
    // The remembered 40,960 still applies to this call. Its own duration of 0 ms then makes the
    // length expire at once, unless keepLength() extends it as below.
    EXPECT_EQ(lengthFor(100, 0ms), 40'960);
    OllamaContext::keepLength(u"server"_s, u"model"_s, 1h);
    EXPECT_EQ(lengthFor(100, 0ms), 40'960) << "the model was still writing";
    // The call before used up the extension and let the length expire again, so the model counts
    // as unloaded and the small prompt gets the minimum.
    EXPECT_EQ(lengthFor(100, 1h), 8192);
}

TEST_F(OllamaServiceTest, KeepsAnsweringAfterARequestNeedsTooMuchMemory)
{
    // Queues one refusal. The service reacts to this error by trying again with less, so the
    // number of refusals in a row decides how far it goes.
    const auto refuse = [&] {
        server.answer("/api/generate", R"({"error": "model requires more system memory than is available"})", 500);
    };
    const auto answer = [&] { server.answer("/api/generate", R"({"response": "Hi", "done": true})"); };
    OllamaService otherService(server.url(), u"phi4"_s);
    const auto dictate = [&] { return otherService.formatText(u"see you at eight"_s, {}); };
    const auto readFile = [&](std::stop_token stop = {}) {
        return otherService.formatText(QString(40'000, u'x'), {.appType = TextFormat::rawPrompt}, stop);
    };

    refuse();
    refuse();
    // Both attempts are refused, and the error blames the size of the prompt because a shorter one
    // could still be answered.
    EXPECT_EQ(errorOf(readFile()).kind, Kind::promptTooLarge);
    answer();
    EXPECT_EQ(await(dictate()), u"Hi"_s);
    // The length that the failed prompt asked for must not be remembered, or this short dictation
    // would be refused for the same reason.
    EXPECT_EQ(contextLength(), 8192);

    // Leaves the next request without an answer, so it's still running when it's canceled.
    server.on("/api/generate");
    std::stop_source stop;
    Task<QString> canceled = readFile(stop.get_token());
    // The five requests are the lookup, two refused attempts, the dictation and the one that is to
    // be canceled.
    ASSERT_TRUE(server.waitForRequests(5));
    stop.request_stop();
    EXPECT_EQ(errorOf(std::move(canceled)).kind, Kind::cancelled);
    refuse();
    answer();
    EXPECT_EQ(await(dictate()), u"Hi"_s);
    // The refusal halves the context from 8192 to 4096. This is the length with which the model
    // was loaded, so the next dictation has to keep it.
    EXPECT_EQ(contextLength(), 4096);
    answer();
    EXPECT_EQ(await(dictate()), u"Hi"_s);
    EXPECT_EQ(contextLength(), 4096) << "a different length would reload the model";
}

TEST_F(OllamaServiceTest, AnswersWithoutBackgroundThatDoesNotFit)
{
    // Queues the given number of refusals and then an answer. Each refusal costs the service one
    // more step: first a shorter context, then parts of the background.
    const auto answerAfter = [&](int refusals) {
        for (int i = 0; i < refusals; ++i)
            server.answer("/api/generate", R"({"error": "model requires more system memory than is available"})", 500);
        server.answer("/api/generate", R"({"response": "Hi", "done": true})");
        return await(service.reply(u"Hello"_s, raw, {}));
    };
    using enum ContextBlock;
    EXPECT_FALSE(answerAfter(1).lacksKnowledge) << "a shorter context was enough";
    EXPECT_TRUE(answerAfter(2).lacksKnowledge);
    // Knowledge is the first block to go, and the reply says so through lacksKnowledge.
    EXPECT_EQ(lastRequest()[u"prompt"], promptWith({screen, memory}));
    answerAfter(4);
    // After four refusals, the screen is gone as well, and memory is the last block left.
    EXPECT_EQ(lastRequest()[u"prompt"], promptWith({memory}));
}

TEST_F(OllamaServiceTest, ExtendsTheContextIfAPromptDoesNotFit)
{
    server.answer("/api/generate", R"({"error": "the input length exceeds the context length"})", 400);
    server.answer("/api/generate", R"({"response": "Hi", "done": true})");
    // Digits make more tokens than the same number of letters in ordinary text, so an estimate by
    // length can be too low. The service learns this from the error and repeats the request with
    // 16384, two steps of 8192.
    EXPECT_EQ(await(OllamaService(server.url(), u"phi3"_s).formatText(QString(12'000, u'7'), raw)), u"Hi"_s);
    EXPECT_EQ(contextLength(), 16384);
}

TEST_F(OllamaServiceTest, AdjustsTokenLimitsToEachTask)
{
    server.answer("/api/generate", "{\"response\": \"Hi\", \"done\": true}");
    using enum TextFormat::Kind;
    const struct
    {
        QString text;
        FormattingContext context;
        // The limit for the answer. Reasoning adds 4096 tokens: a raw prompt rises from 6144 to
        // 10240, and the message of 124 tokens to 4220 with deepseek-r1. As 10240 tokens don't fit
        // into 8192, that context grows to 16384.
        int tokens;
        int contextLength;
        // True if the request should leave out the field "think" so that the model may reason. The
        // deepseek-r1 row gets its additional tokens although the field is false.
        bool reasons = false;
        QString model = u"qwen2.5:14b"_s;
    } cases[] = {
        {u"see you at eight"_s, {.appType = message}, 124, 8192},
        {u"please write a letter to Anna"_s, {.appType = email}, 1142, 8192},
        {u"how full is the disk"_s, {.appType = terminal}, 200, 8192},
        {u"good morning"_s, {.appType = {translation, u"French"_s}}, 118, 8192},
        {u"name this chat"_s, {.appType = rawPrompt, .maxAnswerLength = 30}, 30, 8192},
        {u"a question with passages from files"_s.repeated(400),
         {.appType = rawPrompt, .maxAnswerLength = 6144},
         6144,
         8192},
        {u"why?"_s, {.appType = rawPrompt, .benefitsFromReasoning = true}, 10240, 16384, true},
        {u"write a file"_s, {.appType = rawPrompt, .maxAnswerLength = 32768}, 32768, 40960},
        {u"see you at eight"_s, {.appType = message}, 4220, 8192, false, u"deepseek-r1"_s},
    };
    // Without background, the sizes depend only on the text and context of each row.
    PromptEnrichers::set({});
    for (const auto& [text, context, tokens, contextLength, reasons, model] : cases) {
        SCOPED_TRACE(text.toStdString());
        OllamaService otherService(server.url(), model);
        // Must come before the request. Most rows use the same model, and a row with 40960 would
        // otherwise pass its length on to the next.
        OllamaContext::forgetLength(server.url(), model);
        await(otherService.formatText(text, context));
        const QJsonObject request = lastRequest();
        EXPECT_EQ(request[u"options"][u"num_predict"], tokens);
        EXPECT_EQ(request[u"options"][u"num_ctx"], contextLength);
        EXPECT_EQ(request[u"think"], reasons ? QJsonValue(QJsonValue::Undefined) : QJsonValue(false));
    }
}

TEST_F(OllamaServiceTest, ReplacesMissingDefaultsWithLocalModels)
{
    const QByteArray own = R"({"name": "gemma3:4b"})";
    // Two signs of a model that runs elsewhere: a name ending in "-cloud" or a remote host.
    // Neither may replace the default, even though they come first in the list.
    const QByteArray clouds = R"({"name": "gpt-oss:120b-cloud"}, {"name": "writer", "remote_host": "https://x"})";
    const struct
    {
        QByteArray installed;
        QString chosen;
        // The model in use at the end. A missing default gives way to the first local model, but
        // stays if there is none. A model that the user chose stays even if it isn't installed.
        QString kept;
        bool isInstalled;
    } cases[] = {
        {clouds + ", " + own + R"(, {"name": "qwen3:8b"})", {}, u"gemma3:4b"_s, true},
        {clouds, {}, u"llama3.2"_s, false},
        {own + R"(, {"name": "llama3.2:latest"})", {}, u"llama3.2"_s, true},
        {own, u"mistral"_s, u"mistral"_s, false},
    };
    for (const auto& [installed, chosen, kept, isInstalled] : cases) {
        // The replacement can happen during the connection check or only after a request has
        // failed, and both ways must lead to the same result.
        for (const bool isCheckedFirst : {false, true}) {
            SCOPED_TRACE(installed.toStdString());
            HttpServer ollama;
            ollama.answer("/api/tags", "{\"models\": [" + installed + "]}");
            QTemporaryDir folder;
            Settings settings(folder.filePath(u"settings.json"_s), KeychainManager::shared());
            if (!chosen.isEmpty())
                settings.ollamaModel.set(chosen);
            // Receives the setting itself and not just its value, so a replacement is also visible
            // in the settings, as checked at the end.
            OllamaService otherService(ollama.url(), settings.ollamaModel);
            if (isCheckedFirst)
                EXPECT_EQ(!await(otherService.checkConnection()), isInstalled);
            // Queues the error only if the service is still going to ask for a missing model.
            // After a check that has already replaced it, the first request must succeed.
            if (!isInstalled || otherService.model() != kept)
                ollama.answer("/api/generate", R"({"error": "model not found"})", 404);
            if (isInstalled) {
                ollama.answer("/api/generate", R"({"response": "Hi", "done": true})");
                EXPECT_EQ(await(otherService.formatText(u"Hello"_s, raw)), u"Hi"_s);
                const QJsonObject request = Json::parseObject(ollama.requests().back().body);
                EXPECT_EQ(request[u"model"], kept);
                EXPECT_EQ(request[u"keep_alive"], u"5m"_s) << "otherwise, the model would be loaded for each request";
            } else {
                EXPECT_THAT(errorOf(otherService.formatText(u"Hello"_s, raw)).what(), HasSubstr("isn't installed"));
            }
            EXPECT_EQ(otherService.model(), kept);
            EXPECT_EQ(settings.ollamaModel(), kept);
        }
    }
}

TEST_F(OllamaServiceTest, ReplacesTheDefaultDuringConcurrentRequests)
{
    HttpServer ollama;
    QTemporaryDir folder;
    Settings settings(folder.filePath(u"settings.json"_s), KeychainManager::shared());
    ollama.answer("/api/tags", R"({"models": [{"name": "gemma3:4b"}]})");
    // One error for each request. Both are started with the missing default before either is
    // awaited, so one of them can find the model already replaced when its error arrives. It has
    // to try again all the same.
    for (int i = 0; i < 2; ++i)
        ollama.answer("/api/generate", R"({"error": "model not found"})", 404);
    ollama.answer("/api/generate", R"({"response": "Hi", "done": true})");
    OllamaService otherService(ollama.url(), settings.ollamaModel);
    Task<QString> first = otherService.formatText(u"Hello"_s, raw);
    Task<QString> second = otherService.formatText(u"Good evening"_s, raw);
    EXPECT_EQ(await(std::move(first)), u"Hi"_s);
    EXPECT_EQ(await(std::move(second)), u"Hi"_s);
}

TEST_F(OllamaServiceTest, StopsEndlessRepetition)
{
    const QByteArray passage = R"({"response": "The fox went home, and the moon rose. "})"
                               "\n";
    // Sends 150 copies of a sentence and doesn't finish the response, so the reply can end only if
    // the service notices the repetition and disconnects. One copy of the sentence stays in the
    // text.
    server.on("/api/generate")
        .send(R"({"response": "Once upon a time. "})"
              "\n")
        .send(passage.repeated(150));
    const AIReply reply = await(service.reply(u"A story"_s, raw, {}));
    EXPECT_EQ(reply.text.trimmed(), u"Once upon a time. The fox went home, and the moon rose."_s);
    EXPECT_TRUE(reply.isCutOff);
    EXPECT_TRUE(server.waitUntilDisconnected());

    // Ollama itself stops when the model keeps repeating the same token.
    server.on("/api/generate")
        .send(QByteArray(R"({"response": " no"})"
                         "\n")
                  .repeated(31))
        .finish();
    // This response ends without a line that says "done". Elsewhere that means a lost connection,
    // but after so many repetitions it counts as the end of the reply, shortened to a single "no".
    EXPECT_EQ(await(service.reply(u"A story"_s, raw, {})).text.trimmed(), u"no"_s);
}

TEST_F(OllamaServiceTest, WorksWithoutModelDetails)
{
    // This server has no answer for the lookup of model details, which must not keep the prompt
    // from being sent.
    HttpServer other;
    other.answer("/api/generate", "{\"response\": \"Hi\", \"done\": true}");
    EXPECT_EQ(await(OllamaService(other.url(), u"llama3.2"_s).formatText(u"Hello"_s, raw)), u"Hi"_s);
}

TEST_F(OllamaServiceTest, ClassifiesAndExplainsFailures)
{
    const struct
    {
        const char* name;
        // Scripts the server's answer. It runs twice for each row because whole and streamed
        // replies must fail in the same way.
        std::function<void(HttpServer::Answer&)> play;
        Kind kind;
        const char* text;
        int status = 200;
    } cases[] = {
        {"half a line", [](auto& a) { a.send("{\"respo").finish(); }, Kind::connection, "other than Ollama"},
        {"half a character", [](auto& a) { a.send("{\"response\": \"\xc3").breakOff(); }, Kind::connection, "lost"},
        {"no last line", [](auto& a) { a.send("{\"response\": \"one\"}\n").finish(); }, Kind::connection, "lost"},
        {"a proxy's page", [](auto& a) { a.send("<html>\n").finish(); }, Kind::connection, "other than Ollama"},
        {"a proxy's error", [](auto& a) { a.send("<html>").finish(); }, Kind::connection, "other than Ollama", 502},
        {"an error within",
         [](auto& a) { a.send("{\"response\": \"one\"}\n{\"error\": \"out of memory\"}\n").finish(); }, Kind::other,
         "out of memory"},
        {"no such model", [](auto& a) { a.send(R"({"error": "model 'llama3.2' not found"})").finish(); }, Kind::other,
         "ollama pull llama3.2", 404},
        {"a large prompt",
         [](auto& a) { a.send(R"({"error": "the input length exceeds the context length"})").finish(); },
         Kind::promptTooLarge, "too long", 400},
        {"a slow start", [](auto& a) { a.send(R"({"error": "context deadline exceeded"})").finish(); }, Kind::other,
         "context deadline exceeded", 500},
        {"a queue", [](auto& a) { a.send(R"({"error": "server busy, please try again"})").finish(); }, Kind::rateLimit,
         "busy", 503},
        {"a paid model", [](auto& a) { a.send(R"({"error": "unauthorized"})").finish(); }, Kind::refused, "sign in",
         401},
        {"silence", [](auto&) {}, Kind::connection, "too long"},
        {"silence after a piece", [](auto& a) { a.send("{\"response\": \"one\"}\n"); }, Kind::connection, "too long"},
    };
    OllamaService patient(server.url(), u"llama3.2"_s);
    // Waits for only 60 ms, however long the prompt is. It's used for the silent rows, which would
    // otherwise hold up the test until the normal limit.
    OllamaService impatient(server.url(), u"llama3.2"_s, u"5m"_s, {.longTasks = 60ms, .perCharacter = 0ms});
    for (const auto& [name, play, kind, text, status] : cases) {
        SCOPED_TRACE(name);
        for (const bool isStreamed : {false, true}) {
            play(server.on("/api/generate", status));
            // The view compares characters, where two plain pointers would compare addresses. The
            // row with a large prompt also expects "too long" and gets the impatient service,
            // which makes no difference because its answer comes at once.
            OllamaService& service = QByteArrayView(text) == "too long" ? impatient : patient;
            const AIServiceError error =
                errorOf(isStreamed ? readWholeStream(service, raw) : service.formatText(u"Hello"_s, raw));
            EXPECT_EQ(error.kind, kind) << error.what();
            EXPECT_THAT(error.what(), HasSubstr(text));
        }
    }
    EXPECT_TRUE(server.waitUntilDisconnected()) << "the timed-out request should be closed";
}

TEST_F(OllamaServiceTest, AllowsMoreTimeForLongPrompts)
{
    // The prompt has 8 × 1000 characters, so 1 ms for each adds about 8 seconds to the 60 ms. That
    // leaves room for the pause of 500 ms, which would be too long without the addition.
    OllamaService otherService(server.url(), u"llama3.2"_s, u"5m"_s, {.longTasks = 60ms, .perCharacter = 1ms});
    server.on("/api/generate").pause(500ms).send("{\"response\": \"Read\"}\n").send(lastLine).finish();
    EXPECT_EQ(await(otherService.formatText(u"A page. "_s.repeated(1000), raw)), u"Read"_s);
}

TEST_F(OllamaServiceTest, ExplainsTheWaitForAnotherAnswerAndDoesNotCountIt)
{
    // The first answer stays unfinished so that the chat is still writing when the dictation
    // begins. The second path entry stays silent for the dictation itself.
    HttpServer::Answer& answer = server.on("/api/generate").send("{\"response\": \"one\"}\n");
    server.on("/api/generate");
    const FormattingContext chat{.appName = u"chat"_s, .appType = TextFormat::rawPrompt};
    Task<AIReply> inChat = service.streamReply(u"Hello"_s, chat, {}, {});
    ASSERT_TRUE(server.waitForRequests(2));
    OllamaService impatient(server.url() + u'/', u"llama3.2"_s, u"5m"_s, {.otherTasks = 60ms, .perCharacter = 0ms});
    Task<QString> dictation = impatient.formatText(u"Hello"_s, {});
    // The other service object has to wait too, so requests to the same server are coordinated
    // outside the individual services.
    EXPECT_TRUE(waitUntil([] { return WaitReason::shared().text().contains(u"in the chat"); }));
    EXPECT_FALSE(dictation.isReady());

    answer.send(lastLine).finish();
    EXPECT_EQ(await(std::move(inChat)).text, u"one"_s);
    EXPECT_EQ(WaitReason::shared().text(), QString());
    // The dictation gets its turn only now, meets the silent answer and runs into its 60 ms. Had
    // the wait counted, it would have failed before the chat was finished.
    EXPECT_EQ(errorOf(std::move(dictation)).kind, Kind::connection);
}

TEST_F(OllamaServiceTest, RejectsEmptyReplies)
{
    // The whitespace and the thoughts don't count as text, so this is an empty answer and not one
    // that was cut off.
    server.answer("/api/generate", R"({"response": " \n", "thinking": "Hm", "done": true, "done_reason": "length"})");
    EXPECT_THAT(errorOf(service.formatText(u"Hello"_s, raw)).what(), HasSubstr("llama3.2 sent an empty answer"));
}

TEST_F(OllamaServiceTest, ReportsTruncatedReplies)
{
    server.answer("/api/generate", R"({"response": "func", "done": true, "done_reason": "length"})");
    server.answer("/api/generate", R"({"response": "func", "done": true, "done_reason": "stop"})");
    // The text is the same both times. Only the reason for stopping tells whether something is
    // missing.
    EXPECT_TRUE(await(service.reply(u"Hello"_s, raw, {})).isCutOff);
    EXPECT_FALSE(await(service.reply(u"Hello"_s, raw, {})).isCutOff);
}

TEST_F(OllamaServiceTest, ChecksWhetherTheModelIsAvailable)
{
    const ReservedPort gone;
    HttpServer page;
    page.answer("/api/tags", "<html>");

    EXPECT_EQ(await(service.checkConnection()), std::nullopt);
    const struct
    {
        QString url;
        QString model;
        const char* text;
    } cases[] = {
        {server.url(), u"llama3.2:1b"_s, "ollama pull llama3.2:1b"},
        {server.url(), u""_s, "haven't chosen an Ollama model"},
        {gone.url(), u"llama3.2"_s, "isn't running"},
        {page.url(), u"llama3.2"_s, "other than Ollama"},
        {u"localhost:11434"_s, u"llama3.2"_s, "address isn't valid"},
    };
    // Reading value() makes a row fail if its check finds no problem. The tag counts as well: an
    // installed "llama3.2:latest" doesn't stand in for "llama3.2:1b".
    for (const auto& [url, model, text] : cases)
        EXPECT_THAT(await(OllamaService(url, model).checkConnection()).value().what(), HasSubstr(text));
    // Has to follow the loop, whose unreachable server is expected to be described as not running.
    // The message now names the address from the settings, although the service was given a
    // different one.
    Settings::shared().ollamaBaseURL.set(u"http://attic:11434"_s);
    EXPECT_THAT(await(OllamaService(gone.url(), u"llama3.2"_s).checkConnection()).value().what(),
                HasSubstr("reach Ollama at http://attic:11434"));

    EXPECT_THAT(await(OllamaService::getAvailableModels(server.url())), ElementsAre(u"qwen3:8b", u"llama3.2:latest"));
    // A server that can't be reached gives an empty list and not an exception.
    EXPECT_THAT(await(OllamaService::getAvailableModels(gone.url())), ElementsAre());
}
