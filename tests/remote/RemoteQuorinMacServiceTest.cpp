#include "remote/RemoteQuorinMacService.h"

#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/CurrentAIService.h"
#include "ai/QuietRequest.h"
#include "companion/devices/BearerToken.h"
#include "config/Settings.h"
#include "remote/PairedComputer.h"
#include "ui/labels/WaitReason.h"

using testing::HasSubstr;

class RemoteQuorinMacServiceTest : public PairedComputer
{
protected:
    RemoteQuorinMacServiceTest()
    {
        pair(codeOf(server));
        await(store.updateModel(u"qwen2.5-coder:7b"_s));
    }

    QString ask(TextFormat format = TextFormat::email)
    {
        RemoteQuorinMacService service(*store.current());
        return await(service.reply(u"the text"_s, {.appType = format}, {})).text;
    }
};

TEST_F(RemoteQuorinMacServiceTest, SendsTheSamePromptsAsOllama)
{
    const QJsonObject device = Json::parseObject(server.requests().front().body);
    server.answer("/api/generate", R"({"response": " Done. ", "done": true})");
    HttpServer own;
    own.answer("/api/show", R"({"model_info": {"general.architecture": "llama", "llama.context_length": 131072},
        "capabilities": ["thinking"]})");
    own.answer("/api/generate", R"({"response": " Done. ", "done": true})");
    const auto lastQuestion = [](const HttpServer& asked) {
        QJsonObject question = Json::parseObject(asked.requests().back().body);
        question.remove(u"stream"_s);
        question.remove(u"keep_alive"_s);
        return question;
    };
    const FormattingContext cases[] = {
        {.appType = TextFormat::code, .selectedCode = u"def add(a, b): return a + b"_s},
        {.appName = u"Thunderbird"_s, .appType = TextFormat::email, .toneStyle = ToneStyle::formal},
        {.appType = TextFormat::defaultFormat},
        {.appType = TextFormat::terminal},
        {.appType = TextFormat::rawPrompt},
    };
    for (const QString& text : {u"add type hints"_s, QString(40'000, u'x')}) {
        for (const FormattingContext& context : cases) {
            RemoteQuorinMacService borrowed(*store.current());
            OllamaService local(own.url(), u"qwen2.5-coder:7b"_s);
            EXPECT_EQ(await(borrowed.reply(text, context, {})).text, u" Done. "_s);
            await(local.reply(text, context, {}));
            EXPECT_TRUE(lastQuestion(server) == lastQuestion(own)) << int(context.appType.kind);
        }
    }
    const BearerToken token(server.requests().back().headers.value("Authorization"));
    EXPECT_EQ(token.deviceId(), QUuid(device[u"device_id"].toString()));
    EXPECT_NO_THROW(token.check(QByteArray::fromBase64(device[u"public_key_base64"].toString().toLatin1()),
                                QDateTime::currentSecsSinceEpoch()));
}

TEST_F(RemoteQuorinMacServiceTest, ExplainsEachError)
{
    using enum AIServiceError::Kind;
    const std::tuple<int, QByteArray, const char*, AIServiceError::Kind> cases[] = {
        {200, R"({"error": "bad_gateway"})", "returned 502: Remote Ollama unreachable.", connection},
        {200, R"({"error": "model 'x' not found"})", "the other computer: Ollama couldn't answer: model 'x'", other},
        {200, R"({"error": "the input length exceeds the context length"})", "too", promptTooLarge},
        {200, "", "connection to the other computer was lost", connection},
        {200, R"({"response": "Dea)", "connection to the other computer was lost", connection},
        {401, R"({"error": "unauthorized"})", "no longer paired", refused},
        {401, R"({"error": "expired", "detail": "Token expired."})", "Token expired.", refused},
        {403, "{}", "Endpoint not allowed", refused},
        {500, R"({"error": "server_error", "detail": "The paired devices can't be read."})", "keyring is locked",
         refused},
        {503, R"({"error": "busy", "detail": "Come back later."})", "returned 503: Come back later.", other},
        {500, "", "returned 500: Request failed", other},
    };
    for (const auto& [status, body, message, kind] : cases) {
        server.answer("/api/generate", body, status);
        try {
            ask();
            ADD_FAILURE() << message;
        } catch (const AIServiceError& error) {
            EXPECT_THAT(error.what(), HasSubstr(message));
            EXPECT_EQ(error.kind, kind) << message;
        }
    }
    server.answer("/api/generate", R"({"error": "model 'qwen2.5-coder:7b' not found"})");
    server.answer("/api/tags", R"({"models": [{"name": "phi3"}]})");
    EXPECT_THAT(failureOf([&] { ask(); }), HasSubstr("qwen2.5-coder:7b is no longer installed"));
    server.answer("/api/tags", R"({"error": "expired", "detail": "Token expired."})", 401);
    EXPECT_THAT(failureOf([] { await(RemoteQuorinMacService::fetchModels()); }), HasSubstr("right time"));
    await(store.updateModel({}));
    EXPECT_THAT(failureOf([&] { ask(); }), HasSubstr("Pick a model"));
}

TEST_F(RemoteQuorinMacServiceTest, StreamsAnswersAndRetriesWhenRateLimited)
{
    server.answer("/api/generate", R"({"error": "rate_limited"})", 429, {{"Retry-After", "1"}});
    server.on("/api/generate")
        .send("{\"response\": \"Dear\"}\n")
        .pause(50ms)
        .send("{\"response\": \" Anna\"}\n{\"response\": \"\", \"done\": true, \"eval_count\": 7}\n")
        .finish();
    EXPECT_EQ(ask(), u"Dear Anna"_s);
    EXPECT_EQ(server.requests().size(), 3); // with the pairing

    server.answer("/api/generate", R"({"error": "rate_limited"})", 429, {{"Retry-After", "30"}});
    EXPECT_THAT(failureOf([&] { ask(); }), HasSubstr("Rate limit exceeded"));
}

TEST_F(RemoteQuorinMacServiceTest, AnswersTheUserBeforeNamingChats)
{
    for (int i = 0; i < 2; ++i)
        server.answer("/api/generate", R"({"response": "Sea", "done": true})");
    QuietRequest::pause = 200ms;
    ask();
    Task<QString> title =
        QuietRequest::formatText(std::make_shared<RemoteQuorinMacService>(*store.current()), u"Name this chat"_s, {});
    EXPECT_TRUE(staysSo([&] { return server.requests().size() == 2; }, 100ms)); // with the pairing
    EXPECT_EQ(await(std::move(title)), u"Sea"_s);
}

TEST_F(RemoteQuorinMacServiceTest, SaysThatTheChatIsAnsweredFirst)
{
    const OllamaTurn chat(store.current()->baseURL().toString(), true);
    HttpServer::Answer& answer = server.on("/api/generate").send(""); // it responds before its Ollama does
    RemoteQuorinMacService service(*store.current());
    Task<AIReply> reply = service.reply(u"the text"_s, {}, {});
    EXPECT_TRUE(waitUntil([] { return WaitReason::shared().text() == qtTrId("loading.chat"); }));
    EXPECT_EQ(WaitReason::shared().text(WaitReason::Where::inChat), QString()) << "the chat isn't waiting for itself";
    answer.send(R"({"response": "Sea", "done": true})").finish();
    EXPECT_EQ(await(std::move(reply)).text, u"Sea"_s);
    EXPECT_TRUE(WaitReason::shared().text().isEmpty());
}

TEST_F(RemoteQuorinMacServiceTest, LeavesRequestsForTheUserDuringABatch)
{
    server.answer("/api/generate", R"({"response": "Sea", "done": true})");
    RemoteQuorinMacService service(*store.current());
    std::stop_source stop;
    const auto nameFile = [&] { return service.formatText(u"Name it"_s, {.isInBatch = true}, stop.get_token()); };
    for (int i = 0; i < 45; ++i)
        await(nameFile());
    Task<QString> next = nameFile();
    EXPECT_EQ(ask(), u"Sea"_s);
    EXPECT_FALSE(next.isReady());
    stop.request_stop();
    EXPECT_THROW(await(std::move(next)), AIServiceError);
}

TEST_F(RemoteQuorinMacServiceTest, NamesAnUnreachableComputer)
{
    auto sleeping = std::make_unique<HttpServer>(HttpServer::Encryption::selfSigned);
    sleeping->answer("/pair", R"({"ok": true})");
    pair(codeOf(*sleeping));
    await(store.updateModel(u"phi3"_s));
    sleeping.reset();
    EXPECT_THAT(failureOf([&] { ask(); }), HasSubstr("can't reach the remote computer at 127.0.0.1"));
}

TEST_F(RemoteQuorinMacServiceTest, SendsNothingToPreviouslyPairedComputers)
{
    RemoteQuorinMacService former(*store.current());
    HttpServer next(HttpServer::Encryption::selfSigned);
    next.answer("/pair", R"({"ok": true})");
    pair(codeOf(next));
    EXPECT_THAT(failureOf([&] { await(former.formatText(u"the text"_s, {})); }), HasSubstr("no longer paired"));
    EXPECT_EQ(server.requests().back().path, "/pair");
}

TEST_F(RemoteQuorinMacServiceTest, AcceptsRenewedCertificates)
{
    server.answer("/api/generate", R"({"response": "Done.", "done": true})");
    ask();
    ASSERT_TRUE(waitUntil([&] { return !store.current()->certKeySHA256.isEmpty(); }));
    const PairedHost paired = *store.current();

    PairedHost beforeRenewal = paired;
    beforeRenewal.certFingerprintSHA256 = QString(64, u'0');
    await(store.setPaired(beforeRenewal, await(store.privateKeyBase64()).value));
    EXPECT_EQ(ask(), u"Done."_s);
    EXPECT_TRUE(waitUntil([&] { return *store.current() == paired; }));

    beforeRenewal.certKeySHA256 = QString(64, u'1');
    await(store.setPaired(beforeRenewal, await(store.privateKeyBase64()).value));
    EXPECT_THAT(failureOf([&] { ask(); }), HasSubstr("certificate"));
}

TEST_F(RemoteQuorinMacServiceTest, AppliesPairingChangesWithoutCloudFallback)
{
    AIServiceFactory::setRemoteComputer(RemoteQuorinMacService::asRemoteComputer());
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::groq));
    Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
    CurrentAIService current;
    QObject::connect(&store, &PairedHostStore::remoteHostDidChange, &current, &CurrentAIService::followPairing);

    await(store.updateModel(u"phi3"_s));
    EXPECT_EQ(current.get()->model(), u"phi3"_s);
    EXPECT_EQ(await(current.check()), u"The remote Quorin computer returned HTTP 404."_s);
    EXPECT_EQ(current.get()->provider(), AIProvider::quorinRemote);

    Settings::shared().aiProvider.set(int(AIProvider::groq));
    ASSERT_TRUE(waitUntil([&] { return current.get()->provider() == AIProvider::groq; }));
    AIServiceFactory::RemoteComputer slow = RemoteQuorinMacService::asRemoteComputer();
    slow.readPairing = []() -> Task<> { co_await sleepFor(1ms); };
    AIServiceFactory::setRemoteComputer(slow);
    Settings::shared().aiProvider.set(int(AIProvider::quorinRemote));
    EXPECT_FALSE(current.isAvailable());
    Task<std::optional<QString>> overtaken = current.check();
    slow.readPairing = []() -> Task<> { co_await sleepFor(50ms); };
    AIServiceFactory::setRemoteComputer(slow);
    current.followPairing();
    EXPECT_EQ(await(std::move(overtaken)), u"The remote Quorin computer returned HTTP 404."_s);
}
