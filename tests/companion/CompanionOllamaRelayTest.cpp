/*
 * Runs the relay between simulated devices and two local HTTP servers, one standing in for Ollama
 * and one for the judge, and compares the bytes that reach a device with the scripted frames.
 * SetUp() points the shared settings at the judge, while the relay gets the Ollama address through
 * its constructor. A Device starts its chat as soon as it is constructed, so the servers' answers
 * have to be scripted first. Its wholeAnswer() then waits for the stream to end.
 */
#include "companion/relay/CompanionOllamaRelay.h"

#include "base/Json.h"
#include "companion/CollectingWriter.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

namespace {
const QByteArray piece = R"({"message": {"content": "Five"}, "done": false})"
                         "\n";
// The 1.0 and the order of the members matter: parsing and writing this frame again would change
// its bytes, so equality proves that it passed through untouched.
const QByteArray last = R"({"model": "m", "done": true, "load": 1.0})"
                        "\n";
const QByteArray failure = R"({"error":"bad_gateway","detail":"Upstream Ollama stream terminated unexpectedly."})"
                           "\n";

/// One chat request and what has arrived of its response.
struct Device
{
    CollectingWriter writer;
    std::stop_source leave;
    // Must stay the last member, because its initializer uses writer and leave, which have to be
    // constructed by then.
    Task<> answer;

    // Waits for the response but not for its stream, so a test can act while frames are arriving.
    // The user message with the content 7 checks that the judge still gets the question when a
    // message has no text.
    explicit Device(CompanionOllamaRelay& relay, QMap<QByteArray, QByteArray> headers = {})
        : answer(
              await(
                  relay.relayChat(
                      {.method = "POST",
                       .path = "/api/chat",
                       .headers = headers,
                       .body =
                           R"({"messages": [{"role": "user", "content": "Two and two?"}, {"role": "user", "content": 7},
                                            {"role": "assistant", "content": "Hm."}]})"},
                      {}))
                  .stream(&writer, leave.get_token()))
    {
    }

    QByteArray wholeAnswer()
    {
        // Moves the task out, so this works once per Device.
        await(std::move(answer));
        return writer.written;
    }
};
} // namespace

class CompanionOllamaRelayTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    void SetUp() override
    {
        // The settings outlive a single test, so the judge is switched off again here for tests
        // that do not want it.
        settings.judgeEnabled.set(false);
        settings.judgePathChat.set(true);
        settings.judgeProvider.set(int(AIProvider::ollama));
        settings.ollamaBaseURL.set(judge.url());
    }

    // Queues one more reply. The verdict is JSON inside a JSON string, hence the two layers.
    void judgeSays(const QString& verdict)
    {
        const QString reply = uR"({"verdict": "%1", "reasoning": "It is four.", "confidence": 0.5})"_s.arg(verdict);
        judge.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, reply}, {u"done"_s, true}}));
    }

    Settings& settings = Settings::shared();
    HttpServer ollama;
    HttpServer judge;
    CompanionOllamaRelay relay{ollama.url()};
};

TEST_F(CompanionOllamaRelayTest, StripsSecretsAndInjectedRequests)
{
    ollama.answer("/api/tags", "busy", 503, {{"Content-Type", "text/plain"}});
    // The name "a#\n" has to leave as a%23%0A, since a raw newline would end the request line
    // early. X-Evil holds line feeds that would start a second request.
    const CompanionHTTPResponse response = await(
        relay.relayBuffered(CompanionHTTPRequest::fromHead(
                                "GET /api/tags?a#\n=b%0D%0A%26 HTTP/1.1\r\nAUTHORIZATION: Bearer x\r\nCookie: c\r\n"
                                "Accept-Encoding: gzip\r\ncontent-length: 9\r\nX-Own: kept\r\n"
                                "X-Evil: a\n\nDELETE /api/delete HTTP/1.1"),
                            {}));
    EXPECT_EQ(response.status, 503);
    EXPECT_EQ(response.headers.value("Content-Type"), "text/plain");
    EXPECT_EQ(response.body, "busy");
    ASSERT_EQ(ollama.requests().size(), 1);
    EXPECT_EQ(ollama.requests()[0].query, "a%23%0A=b%0D%0A%26");
    // The credentials and the headers describing the old connection are gone whatever their case,
    // and X-Evil is dropped as a whole.
    EXPECT_EQ(ollama.requests()[0].headers.mid(1), (HttpHeaders{{"X-Own", "kept"}})); // after the Host header
}

TEST_F(CompanionOllamaRelayTest, ForwardsFramesImmediately)
{
    // U+2028 counts as a line separator in Unicode, but only "\n" may end a frame.
    const QByteArray withSeparator = "{\"response\": \"a\u2028b\"}\n";
    HttpServer::Answer& answer = ollama.on("/api/chat").send(withSeparator + last.first(5));
    Device device(relay);
    // The complete frame has to arrive although the next one has got no further than its first
    // five bytes.
    EXPECT_TRUE(waitUntil([&] { return device.writer.written == withSeparator; }));
    // trimmed() removes the newline, so the end of the response has to complete the last frame,
    // and the relay adds the newline.
    answer.send(last.sliced(5).trimmed()).finish();
    EXPECT_EQ(device.wholeAnswer(), withSeparator + last);
}

TEST_F(CompanionOllamaRelayTest, ReportsFailuresInTheStream)
{
    ollama.answer("/api/chat", R"({"error": "model not found"})", 404);
    EXPECT_EQ(Device(relay).wholeAnswer(), R"({"error": "model not found"})");

    HttpServer dying;
    // The five bytes of the unfinished frame must not reach the device; the failure frame takes
    // their place.
    dying.on("/api/chat").send(piece + last.first(5)).breakOff();
    CompanionOllamaRelay toFailing(dying.url());
    EXPECT_EQ(Device(toFailing).wholeAnswer(), piece + failure);

    CompanionOllamaRelay toStopped(u"http://127.0.0.1:1"_s);
    EXPECT_EQ(Device(toStopped).wholeAnswer(), failure);
    EXPECT_EQ(await(toStopped.relayBuffered({.method = "GET", .path = "/api/tags"}, {})).status, 502);
}

TEST_F(CompanionOllamaRelayTest, PassesFreeSlotsToWaitingDevices)
{
    CompanionOllamaRelay narrow(ollama.url(), {.maxRequests = 1});
    // This answer is never finished, so the first device keeps the single slot until it leaves.
    ollama.on("/api/chat").send(piece);
    ollama.answer("/api/chat", last);
    Device first(narrow), impatient(narrow), patient(narrow);
    ASSERT_TRUE(waitUntil([&] { return first.writer.written == piece; }));
    impatient.leave.request_stop();
    EXPECT_EQ(impatient.wholeAnswer(), "");
    // The impatient device left while it was queued, so Ollama never saw its request.
    EXPECT_EQ(ollama.requests().size(), 1);

    first.leave.request_stop();
    EXPECT_EQ(first.wholeAnswer(), piece);
    EXPECT_EQ(patient.wholeAnswer(), last);
    // Getting an answer here shows that the patient device has returned the slot too.
    EXPECT_EQ(Device(narrow).wholeAnswer(), last);
}

TEST_F(CompanionOllamaRelayTest, AddsTheJudgesObjectionsToTheFinalFrame)
{
    settings.judgeEnabled.set(true);
    ollama.answer("/api/chat", "no JSON\n" + piece + last);
    judgeSays(u"rejected"_s);
    judgeSays(u"approved"_s);
    judge.answer("/api/generate", "{}", 400);

    // The header skips the judge without using up a reply, so "rejected" is still there for the
    // next device.
    EXPECT_EQ(Device(relay, {{"x-quor-judge", "OFF"}}).wholeAnswer(), "no JSON\n" + piece + last);
    // Only the final frame is written anew, with sorted members and 1.0 turned into 1.
    EXPECT_EQ(
        Device(relay).wholeAnswer(),
        "no JSON\n" + piece +
            R"({"done":true,"judge_verdict":{"confidence":0.5,"reasoning":"It is four.","verdict":"rejected"},"load":1,"model":"m"})"
            "\n");
    EXPECT_THAT(judge.requests().back().body.toStdString(), AllOf(HasSubstr("Two and two?"), HasSubstr("Five")));
    for (const char* outcome : {"approves", "fails"})
        EXPECT_EQ(Device(relay).wholeAnswer(), "no JSON\n" + piece + last) << outcome;
}

TEST_F(CompanionOllamaRelayTest, FinishesIfTheJudgeNeverAnswers)
{
    settings.judgeEnabled.set(true);
    ollama.answer("/api/chat", piece + last);
    // Accepts the request but never sends a reply.
    judge.on("/api/generate");
    CompanionOllamaRelay hasty(ollama.url(), {.judgeTimeout = 200ms});
    EXPECT_EQ(Device(hasty).wholeAnswer(), piece + last);
    // Giving up after 200 ms has to close the judge's connection as well.
    EXPECT_TRUE(judge.waitUntilDisconnected());
}
