/*
 * Passes requests directly to the dispatcher with the real routes and compares status and body
 * with the expected answers. The fixture opens a loopback connection to have a real peer,
 * registers a device and sends its token with each request. The flags isLoopback and isHostOn
 * select local or remote access. Settings, paired devices and the voice hub are shared by the
 * tests, so each test uses a new device id.
 */
#include "companion/CompanionDispatcher.h"

#include "base/AppPaths.h"
#include "base/Ed25519.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/text/UuidText.h"
#include "commands/CustomCommandManager.h"
#include "companion/CollectingWriter.h"
#include "companion/devices/BearerToken.h"
#include "companion/editor/CompanionExtensionVoiceHub.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>
#include <QTcpSocket>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::HasSubstr;
using testing::StartsWith;

namespace {
const QByteArray key(32, 'k');
const QString editor = u"com.microsoft.VSCode"_s;
} // namespace

/// Calls the real routes as a registered editor. The organization allows three providers.
class CompanionDispatcherTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        store = install<SecretStore, ScriptedSecretStore>();
        // Leaves out openai and Apple's provider, which later tests rely on. The policy writes
        // quorinremote, while requests use quorin_remote.
        writeFile(AppPaths::supportDirectory() + u"/enterprise-config.plist"_s, R"(<plist version="1.0"><dict>
            <key>allowedProviders</key>
            <array><string>ollama</string><string>groq</string><string>quorinremote</string></array>
        </dict></plist>)");
    }

    void SetUp() override
    {
        ASSERT_TRUE(listener.listen(QHostAddress::LocalHost));
        socket.connectToHost(QHostAddress::LocalHost, listener.serverPort());
        ASSERT_TRUE(listener.waitForNewConnection(30'000));
        // The accepted socket belongs to listener, so its descriptor stays open as long as the
        // fixture.
        peer = SocketPeer(listener.nextPendingConnection()->socketDescriptor());
        ASSERT_THAT(call("POST /ext/register", registration()), HasSubstr(uuidText(id).toStdString()));
        Settings::shared().ollamaBaseURL.set(ollama.url());
        Settings::shared().aiProvider.set(int(AIProvider::appleIntelligence));
    }

    // The log writes into folder, so pending writes must end before the members are destroyed.
    void TearDown() override { await(auditLog.flush()); }

    // The key is inserted into the JSON unescaped, which lets a test pass an escape sequence.
    QByteArray registration(const QByteArray& publicKey = Ed25519::publicKey(key).toBase64()) const
    {
        return R"({"device_id":")" + id.toByteArray(QUuid::WithoutBraces) + R"(","public_key_base64":")" + publicKey +
               R"("})";
    }

    // Only the head is parsed; the other fields are set here because nothing travels over the
    // socket. Keeping the returned task lets a test overlap several requests.
    Task<CompanionHTTPResponse> send(const QByteArray& line, const QByteArray& body = {}, std::stop_token stop = {})
    {
        CompanionHTTPRequest request =
            CompanionHTTPRequest::fromHead(line + " HTTP/1.1\r\nauthorization: Bearer " + token);
        request.body = body;
        request.isLoopback = isLoopback;
        request.peer = peer;
        return dispatcher->dispatch(request, isHostOn, stop);
    }

    /// Returns the status and the body.
    std::string call(const QByteArray& line, const QByteArray& body = {})
    {
        const CompanionHTTPResponse response = await(send(line, body));
        CollectingWriter writer;
        // Runs a streamed answer to its end, so a request whose stream stays open needs send()
        // instead.
        if (response.stream)
            await(response.stream(&writer, {}));
        return (QByteArray::number(response.status) + ' ' + response.body + writer.written).toStdString();
    }

    // QJsonObject writes its keys in alphabetical order, hence "detail" before "error".
    static std::string refusal(int status, const std::string& code, const std::string& detail)
    {
        return std::to_string(status) + R"( {"detail":")" + detail + R"(","error":")" + code + R"("})";
    }

    static inline ScriptedSecretStore* store = nullptr;
    QTemporaryDir folder;
    CompanionAuditLog auditLog{folder.filePath(u"audit.json"_s)};
    // Optional so that a test can replace it with one that uses other paired devices.
    std::optional<CompanionDispatcher> dispatcher{std::in_place, companionRoutes(), CompanionPairedDevices::shared(),
                                                  auditLog};
    HttpServer ollama;
    QTcpServer listener;
    QTcpSocket socket;
    SocketPeer peer;
    const QUuid id = QUuid::createUuid();
    QByteArray token = BearerToken::sign(id, key, QDateTime::currentSecsSinceEpoch(), 300);
    bool isLoopback = true;
    bool isHostOn = false;
};

TEST_F(CompanionDispatcherTest, AnswersOnlyAuthorizedRequests)
{
    const std::string notExposed =
        refusal(403, "endpoint_forbidden", "This endpoint is not exposed by the Quorin companion proxy.");
    EXPECT_EQ(call("GET /health"), R"(200 {"service":"quorin-companion","status":"ok"})");
    // Methods are case-sensitive: the same path works with GET.
    EXPECT_EQ(call("get /ext/info"), notExposed);
    EXPECT_EQ(call("GET /api/quor/info"),
              refusal(403, "endpoint_forbidden", "The LLM Host is turned off on this computer."));

    // From here on requests count as remote. The editor routes stay closed to them even with a
    // valid token and the host turned on.
    isHostOn = true;
    isLoopback = false;
    for (const char* line :
         {"GET /ext/info", "GET /ext/commands", "POST /ext/provider", "POST /ext/complete", "GET /ext/voice/poll"})
        EXPECT_EQ(call(line), notExposed) << line;
    Settings::shared().judgePathChat.set(true);
    // The chat setting is on, but the answer reports it as false while judging as a whole is
    // disabled. The query must not keep the route from matching.
    EXPECT_EQ(call("GET /api/quor/info?x=1"), R"(200 {"judge":{"chat":false,"enabled":false}})");
    EXPECT_TRUE(await(CompanionPairedDevices::shared().get(id))->lastSeenAt);
    await(CompanionPairedDevices::shared().revoke(id));
    // The token is still within its lifetime, so the refusal comes from the revocation alone.
    EXPECT_EQ(call("GET /api/quor/info"), refusal(401, "unauthorized", "This device is not paired."));
    EXPECT_THAT(call("POST /ext/register", registration()), StartsWith("403"));

    await(auditLog.flush());
    const QJsonArray audit = Json::parse(readFile(folder.filePath(u"audit.json"_s))).toArray();
    // Most calls above leave no entry. The first of the two has no device id at all.
    ASSERT_EQ(audit.size(), 2);
    EXPECT_FALSE(audit[0].toObject().contains(u"deviceId"));
    EXPECT_EQ(audit[1][u"deviceId"].toString(), uuidText(id));
    EXPECT_EQ(audit[1][u"endpoint"].toString(), u"GET /api/quor/info"_s);
}

TEST_F(CompanionDispatcherTest, UsesTheConfiguredOllamaAddress)
{
    isHostOn = true;
    ollama.answer("/api/tags", R"({"models":[]})");
    EXPECT_EQ(call("GET /api/tags"), R"(200 {"models":[]})");
}

TEST_F(CompanionDispatcherTest, LimitsTheRequestRate)
{
    // Requests with an empty body are refused with 400 but still use up the limit, so the 61st
    // gets 429. The registration in SetUp() doesn't count towards it.
    for (int count = 0; count < 60; ++count)
        ASSERT_THAT(call("POST /ext/provider"), StartsWith("400"));
    const CompanionHTTPResponse response = await(send("POST /ext/provider"));
    EXPECT_EQ(response.status, 429);
    // The header and the message have to name the same wait.
    EXPECT_THAT(response.body.toStdString(),
                HasSubstr("Retry in " + response.headers["Retry-After"].toStdString() + "s."));
}

TEST_F(CompanionDispatcherTest, ReportsATemporaryErrorWhileLocked)
{
    KeychainManager keychain(*store);
    // A separate object has to load the devices itself and so meets the locked store.
    CompanionPairedDevices devices(keychain);
    dispatcher.emplace(companionRoutes(), devices, auditLog);
    store->isLocked = true;
    // A locked store must give a 500, not the 401 of an unpaired device, which would suggest that
    // pairing is lost.
    EXPECT_EQ(call("GET /ext/info"), refusal(500, "server_error", "The paired devices can't be read right now."));
    EXPECT_EQ(call("POST /ext/register", registration()), refusal(500, "server_error", "Couldn't store the device."));
    store->unlock();
    // The same objects recover after unlocking, so the failed read must not be remembered as an
    // empty list.
    EXPECT_THAT(call("GET /ext/info"), StartsWith("200"));
}

TEST_F(CompanionDispatcherTest, RejectsInvalidRegistrations)
{
    const QByteArray validKey = QByteArray(32, 'k').toBase64();
    // These are a key one byte short, a valid key followed by an escaped line break, and one
    // without its final "=".
    for (const QByteArray& bad : {QByteArray(31, 'k').toBase64(), QByteArray(validKey + "\\n"), validKey.chopped(1)})
        EXPECT_THAT(call("POST /ext/register", registration(bad)), HasSubstr("must be a valid Ed25519 public key."));
    // An empty key, a body that isn't an object and an id that isn't a UUID all count as missing
    // fields.
    for (const QByteArray& bad : {registration(""), "[]"_ba, R"({"device_id":"1","public_key_base64":"a"})"_ba})
        EXPECT_EQ(call("POST /ext/register", bad), refusal(400, "bad_request", "Missing registration fields."));
    // Registration also needs a known peer; being local isn't enough.
    peer = {};
    EXPECT_THAT(call("POST /ext/register", registration()), StartsWith("403"));
}

TEST_F(CompanionDispatcherTest, ListsVoiceCommandsForEditorExtensions)
{
    CustomCommandManager::shared().prepareBuiltInCommands();
    const CompanionHTTPResponse response = await(send("GET /ext/commands"));
    EXPECT_EQ(response.status, 200);
    EXPECT_THAT(response.body.toStdString(),
                HasSubstr(CustomCommandManager::shared().enabledCommands().value(0).name.toStdString()));
    // Guards the check above: with no commands, value(0) would have an empty name, which is found
    // in any text.
    EXPECT_THAT(response.body.toStdString(), HasSubstr(R"("commands":[{)"));
}

TEST_F(CompanionDispatcherTest, AcceptsOnlyAvailableProviders)
{
    // OpenAI has a key but isn't allowed by the organization, so it still has to be reported as
    // not set up. Groq is allowed but has no key.
    await(Settings::shared().setApiKey(u"key"_s, AIProvider::openAI));
    const std::pair<QByteArray, std::string> refused[] = {
        {"Ollama", refusal(400, "bad_request", "Unknown provider.")},
        {"groq", refusal(409, "not_configured", "Groq isn't set up on this computer yet.")},
        {"openai", refusal(409, "not_configured", "OpenAI (ChatGPT) isn't set up on this computer yet.")},
        {"quorin_remote", refusal(409, "not_configured", "No remote Quorin computer is set up yet.")},
    };
    for (const auto& [provider, answer] : refused)
        EXPECT_EQ(call("POST /ext/provider", R"({"provider":")" + provider + R"("})"), answer);
    EXPECT_EQ(Settings::shared().aiProvider(), int(AIProvider::appleIntelligence));

    call("POST /ext/provider", R"({"provider":"ollama","model":"phi3"})");
    // An empty model keeps the earlier choice, so phi3 stays active.
    const std::string info = call("POST /ext/provider", R"({"provider":"ollama","model":""})");
    for (const char* part : {R"("active_model":"phi3","active_provider":"ollama")", R"("ollama_models":[])",
                             R"("configured":false,"id":"openai")", R"("active":true,"configured":true,"id":"ollama")"})
        EXPECT_THAT(info, HasSubstr(part));
}

TEST_F(CompanionDispatcherTest, StreamsCompletionsAndTheirOutcome)
{
    EXPECT_THAT(call("POST /ext/complete", R"({"prompt":" \n"})"), StartsWith("400"));
    // SetUp() selected Apple's provider, which isn't allowed here and counts as none.
    EXPECT_EQ(call("POST /ext/complete", R"({"prompt":"a"})"),
              refusal(503, "no_provider", "No AI provider is configured on this computer."));

    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    ollama.on("/api/generate").send("{\"response\": \"a\"}\n{\"response\": \"b\", \"done\": true}\n").finish();
    EXPECT_EQ(call("POST /ext/complete", R"({"prompt":"a"})"), R"(200 {"text":"a","type":"chunk"}
{"text":"b","type":"chunk"}
{"type":"done"}
)");

    // The status 200 is sent before the provider fails, so the error has to arrive as the last
    // line of the stream.
    ollama.on("/api/generate").send("{\"response\": \"half\"}\n{\"error\": \"out of memory\"}\n").finish();
    const std::string answer = call("POST /ext/complete", R"({"prompt":"a"})");
    EXPECT_THAT(answer, StartsWith("200 {\"text\":\"half\",\"type\":\"chunk\"}\n"));
    EXPECT_THAT(answer, testing::EndsWith("\"error\":\"provider_failed\",\"type\":\"error\"}\n"));
}

TEST_F(CompanionDispatcherTest, DisconnectsRevokedDevices)
{
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    // Without finish() the provider's answer stays open, so only the revocation can end the
    // stream.
    ollama.on("/api/generate").send("{\"response\": \"a\"}\n");
    const CompanionHTTPResponse completion = await(send("POST /ext/complete", R"({"prompt":"a"})"));
    CollectingWriter writer;
    auto streaming = completion.stream(&writer, {});
    // Makes sure that the completion is under way before the device is revoked.
    ASSERT_TRUE(waitUntil([&] { return !writer.written.isEmpty(); }));
    auto poll = send("GET /ext/voice/poll");

    await(CompanionPairedDevices::shared().revoke(id));
    // The revocation has already ended the poll, so there is no editor left to take the text.
    EXPECT_FALSE(await(CompanionExtensionVoiceHub::shared().routeIfPossible(u"code"_s, editor)));
    EXPECT_EQ(await(std::move(poll)).status, 401);
    await(std::move(streaming));
    EXPECT_TRUE(ollama.waitUntilDisconnected());
}

TEST_F(CompanionDispatcherTest, ConfirmsDictationOnlyAfterDelivery)
{
    CompanionExtensionVoiceHub& hub = CompanionExtensionVoiceHub::shared();
    EXPECT_FALSE(await(hub.awaitVoiceResult(1ms, {})));
    // The wait above ran out after 1 ms and must not leave a receiver behind that would swallow
    // this text.
    EXPECT_FALSE(await(hub.routeIfPossible(u"late"_s, editor)));
    for (const bool wasSent : {true, false}) {
        auto older = send("GET /ext/voice/poll");
        auto newer = send("GET /ext/voice/poll");
        // A newer poll replaces the older one, which gets an empty result instead of waiting on.
        EXPECT_EQ(await(std::move(older)).body, R"({"type":"none"})");
        // Text for an app that isn't the editor is turned down, and the waiting poll remains for
        // the next delivery.
        EXPECT_FALSE(await(hub.routeIfPossible(u"mail"_s, u"org.mozilla.thunderbird"_s)));
        // Not awaited yet: the result depends on onSent() below, where the test takes the server's
        // part and reports whether the response went out.
        auto delivery = hub.routeIfPossible(u"code"_s, editor);
        const CompanionHTTPResponse response = await(std::move(newer));
        EXPECT_EQ(response.body, R"({"text":"code","type":"voice_result"})");
        response.onSent(wasSent);
        EXPECT_EQ(await(std::move(delivery)), wasSent);
    }

    std::stop_source leave;
    auto abandoned = send("GET /ext/voice/poll", {}, leave.get_token());
    // Stands for a client that hangs up. Its poll must be gone at once, or the dictated text would
    // be lost to it.
    leave.request_stop();
    EXPECT_FALSE(await(hub.routeIfPossible(u"code"_s, editor)));
    // Lets the stopped request finish before the fixture it uses is destroyed.
    await(std::move(abandoned));
}
