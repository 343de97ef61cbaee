/*
 * Runs the cloud service against a scripted HTTP server on this machine and checks both
 * directions: what each provider is sent, and which reply or error its answer becomes. A test
 * builds a Cloud, which is server and service in one, queues answers for a path, awaits a call and
 * then inspects the recorded requests. Failures go through expectFailure, which also checks the
 * wording shown to the user. Answers must be queued before the request starts. Message handler,
 * prompt enrichers and wait reason are shared by the whole process, so tests that replace the
 * first two put them back.
 */
#include "ai/backends/cloud/CloudService.h"
#include "ai/models/ModelCatalog.h"
#include "ai/prompts/PromptEnrichers.h"
#include "base/Json.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ReservedPort.h"
#include "ui/labels/WaitReason.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using enum AIProvider;
using Kind = AIServiceError::Kind;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
/// One provider for each API dialect.
constexpr AIProvider dialects[] = {anthropic, gemini, openAI, perplexity};

// The slash and the space have to be percent-encoded in a URL path but must stay as they are in
// JSON and in messages, so a mix-up of the two forms shows up in the tests.
const QString modelName = u"maker/model 1"_s;

// Starts from the real entry of the provider, so its paths, headers and dialect are the ones under
// test. Only the address and the timing change. The first retry pause shrinks to 1 ms because
// several tests run into retries.
CloudVendor vendorAt(const QString& address, AIProvider provider, std::chrono::milliseconds limit = 10s)
{
    CloudVendor vendor = cloudVendor(provider);
    vendor.address = address;
    // Sets both limits to the same value, so the kind of task makes no difference unless a test
    // lowers one of them afterwards.
    vendor.answerLimit = {limit, limit};
    vendor.firstRetryPause = 1ms;
    return vendor;
}

/// A service that sends its requests to a scripted server.
struct Cloud : HttpServer, CloudService
{
    // HttpServer has to stay the first base class: bases are constructed in that order, and url()
    // is needed to construct CloudService. The space and the line break around the key check that
    // it's trimmed, since the expected headers contain plain "secret".
    explicit Cloud(AIProvider provider, std::chrono::milliseconds limit = 10s)
        : CloudService(vendorAt(url(), provider, limit), u" secret\n"_s, modelName)
    {
    }

    QByteArray questionPath() const { return withModel(cloudVendor(provider()).questionPath); }
    QByteArray checkPath() const { return withModel(cloudVendor(provider()).checkPath); }
    // Uses replace() and not arg(), since a path without a placeholder then simply stays the same.
    // With one, the encoded model name is filled in, as in
    // /v1beta/models/maker%2Fmodel%201:generateContent for Gemini.
    static QByteArray withModel(QString path) { return path.replace(u"%1"_s, u"maker%2Fmodel%201"_s).toLatin1(); }
};

// Asks as if the user were waiting for the answer, which is what makes the Perplexity request
// include its web search tool. The quotation marks in the prompt check that it's escaped in the
// JSON body.
Task<AIReply> ask(CloudService& service, std::stop_token stop = {})
{
    return service.reply(u"Say \"hi\""_s, {.appType = TextFormat::rawPrompt, .isAnswerToUser = true}, std::move(stop));
}

// Awaits the task and fails the test if it returns an answer. The error must name the provider and
// contain the given text. It takes the service only to look up that name, so the task has to come
// from the same provider.
void expectFailure(const CloudService& service, Task<AIReply> task, Kind kind, const char* text)
{
    const std::string vendor = info(service.provider()).displayName.toString().toStdString();
    try {
        await(std::move(task));
        ADD_FAILURE() << vendor << " answered; expected: " << text;
    } catch (const AIServiceError& error) {
        EXPECT_EQ(error.kind, kind) << error.what();
        // A "<" would mean that markup from the response got into the message, and a "%" that a
        // placeholder wasn't filled in or the encoded model name was shown.
        EXPECT_THAT(error.what(), AllOf(HasSubstr(vendor), HasSubstr(text), Not(HasSubstr("<")), Not(HasSubstr("%"))));
    }
}
} // namespace

TEST(CloudServiceTest, UsesEachProvidersAPI)
{
    const HttpHeaders bearer{{"Authorization", "Bearer secret"}};
    const QByteArray chat = R"({"model": "maker/model 1", "messages": [{"role": "user", "content": "Say \"hi\""}]})";
    // The reasoning stands beside the content here and must not become part of the reply. The
    // escaped line break and the umlaut check the decoding.
    const QByteArray answer = R"({"choices": [{"index": 0, "finish_reason": "stop", "message":
        {"role": "assistant", "refusal": null, "reasoning": "Hm", "content": "Hi\nü"}}],
        "usage": {"prompt_tokens": 12, "completion_tokens": 7, "total_tokens": 19}})";
    // Each row pairs the request a provider expects with an answer in its own format. The answers
    // are written so that they all come down to the same text and token counts, which lets the
    // loop below use one set of expectations.
    const struct
    {
        AIProvider provider;
        QByteArray path;
        HttpHeaders headers;
        QByteArray question;
        QByteArray answer;
    } cases[] = {
        {anthropic,
         "/v1/messages",
         {{"Authorization", "Bearer secret"}, {"anthropic-version", "2026-10-21"}},
         R"({"model": "maker/model 1", "max_tokens": 16000, "messages": [{"role": "user", "content": "Say \"hi\""}]})",
         R"({"type": "message", "content": [{"type": "thinking", "thinking": "Hm", "signature": "x"},
             {"type": "text", "text": "Hi\n"}, {"type": "text", "text": "ü"}],
             "stop_reason": "end_turn", "usage": {"input_tokens": 12, "output_tokens": 7}})"},
        {gemini,
         "/v1beta/models/maker%2Fmodel%201:generateContent",
         {{"x-goog-api-key", "secret"}},
         R"({"contents": [{"role": "user", "parts": [{"text": "Say \"hi\""}]}]})",
         R"({"candidates": [{"finishReason": "STOP", "content": {"role": "model", "parts":
             [{"text": "Hm", "thought": true}, {"text": "Hi\n"}, {"text": "ü"}]}}],
             "usageMetadata": {"promptTokenCount": 12, "candidatesTokenCount": 3, "thoughtsTokenCount": 4}})"},
        {groq, "/openai/v1/chat/completions", bearer, chat, answer},
        {mistral, "/v1/chat/completions", bearer, chat, R"({"choices": [{"finish_reason": "stop", "message": {"content":
             [{"type": "thinking", "thinking": [{"type": "text", "text": "Hm"}]}, {"type": "text", "text": "Hi\nü"}]}}],
             "usage": {"prompt_tokens": 12, "completion_tokens": 7}})"},
        {openAI, "/v1/chat/completions", bearer, chat, answer},
        {perplexity, "/v1/responses", bearer,
         R"({"model": "maker/model 1", "input": "Say \"hi\"", "tools": [{"type": "web_search"}]})",
         R"({"object": "response", "status": "completed", "output": [{"type": "search_results", "results": []},
             {"type": "message", "role": "assistant", "content": [{"type": "output_text", "text": "Hi\nü"}]}],
             "usage": {"input_tokens": 12, "output_tokens": 7, "total_tokens": 19}})"},
    };
    for (const auto& [provider, path, headers, question, answer] : cases) {
        Cloud cloud(provider);
        cloud.answer(path, answer);
        const AIReply reply = await(ask(cloud));
        // Anthropic and Gemini send this text in two parts, "Hi\n" and "ü", after a part with the
        // model's thoughts. The service must skip the thoughts and join the rest without a
        // separator.
        EXPECT_EQ(reply.text, u"Hi\nü"_s);
        EXPECT_EQ(reply.inputTokens, 12);
        // Gemini counts thoughts separately, so its 7 is the sum of 3 candidate tokens and 4
        // thought tokens. The others report 7 directly.
        EXPECT_EQ(reply.outputTokens, 7);

        const HttpServer::Request& request = cloud.requests().at(0);
        EXPECT_EQ(request.method, "POST");
        // Gemini's key belongs in a header, so it must not turn up in the query either.
        EXPECT_EQ(request.query, "");
        // Compares parsed JSON, so the order of keys and the spacing don't matter, while a missing
        // or additional field still fails the test.
        EXPECT_EQ(Json::parse(request.body), Json::parse(question)) << request.body.toStdString();
        for (const auto& [name, value] : headers)
            EXPECT_EQ(request.headers.value(name), value);
    }
}

TEST(CloudServiceTest, AddsContextToQuestions)
{
    using enum ContextBlock;
    // A coroutine lambda may only be used like this because it captures nothing: captures live in
    // the lambda object, which can be gone when the coroutine resumes. The prompt is taken by
    // value for the same reason.
    const auto add = [](QString prompt, const PromptRequest&, std::stop_token) -> Task<QString> {
        co_return u"+"_s + prompt;
    };
    // Each enricher puts one "+" in front of the prompt, so the number of signs in the request
    // shows how many of the three blocks were added.
    PromptEnrichers::set({{knowledge, add}, {memory, add}, {screen, add}});
    Cloud cloud(openAI);
    cloud.answer(cloud.questionPath(), R"({"choices": [{"message": {"content": "Hi"}}]})");
    await(cloud.formatText(u"hi"_s, {.appType = TextFormat::rawPrompt, .background = Background::personal}));
    // The enrichers are global. Without this reset, later tests in the same process would send
    // prompts with additional signs.
    PromptEnrichers::set({});
    EXPECT_THAT(cloud.requests().at(0).body.toStdString(), HasSubstr("+++"));
}

TEST(CloudServiceTest, SearchesTheWebOnlyToAnswerTheUser)
{
    Cloud cloud(perplexity);
    cloud.answer(cloud.questionPath(), R"({"output": [{"content": [{"type": "output_text", "text": "Hi"}]}]})");
    // The four calls below share this context, so the only thing that can make a difference to the
    // search is the method that's called.
    const FormattingContext context{.appType = TextFormat::rawPrompt};
    await(cloud.readableText(u"hi"_s, context));
    await(cloud.streamAnswer(u"hi"_s, context, {}));
    await(cloud.formatText(u"title"_s, context));
    await(cloud.completeText(u"fix grammar"_s, context));
    QList<bool> searches;
    for (const HttpServer::Request& request : cloud.requests())
        searches << Json::parseObject(request.body).contains(u"tools");
    // The values are in the order of the calls: the two that produce something for the user to
    // read may search, while making a title and completing a text may not.
    EXPECT_EQ(searches, QList({true, true, false, false}));
}

TEST(CloudServiceTest, RetriesWhileTheProviderIsBusy)
{
    const struct
    {
        TextFormat format;
        QList<std::pair<int, QByteArray>> refusals; ///< status and Retry-After
        // The number of requests expected in total, including the first. An email is given up
        // after three, whereas a raw prompt gets a fourth. A requested pause of 6 seconds is
        // already too long for an email, and 61 seconds are too long for a raw prompt. Status 500
        // isn't retried even if it comes with a Retry-After.
        size_t requests;
    } cases[] = {
        {TextFormat::email, {{503, ""}, {529, ""}}, 3}, {TextFormat::email, {{429, "1"}}, 2},
        {TextFormat::email, {{429, "6"}}, 1},           {TextFormat::email, {{503, ""}, {503, ""}, {503, ""}}, 3},
        {TextFormat::email, {{500, "1"}}, 1},           {TextFormat::rawPrompt, {{503, ""}, {429, "1"}, {429, "1"}}, 4},
        {TextFormat::rawPrompt, {{429, "61"}}, 1},
    };
    for (const auto& [format, refusals, requests] : cases) {
        Cloud cloud(groq);
        for (const auto& [status, pause] : refusals)
            cloud.answer(cloud.questionPath(), "{}", status, {{"Retry-After", pause}});
        // The good answer is queued even where the service should give up before reaching it. One
        // retry too many would then show up both in the count and as an unexpected answer.
        cloud.answer(cloud.questionPath(), R"({"choices": [{"message": {"content": "Hi"}}]})");
        QString answer;
        try {
            answer = await(cloud.formatText(u"hi"_s, {.appType = format}));
        } catch (const AIServiceError&) {
        }
        EXPECT_EQ(cloud.requests().size(), requests);
        // An answer can arrive only if there was one more request than refusals. Two refusals and
        // 3 requests give an answer, while three refusals and 3 requests leave it empty.
        EXPECT_EQ(answer.isEmpty(), requests <= size_t(refusals.size())) << int(format.kind);
    }
}

TEST(CloudServiceTest, StopsWaitingForABusyProviderWhenCanceled)
{
    Cloud cloud(gemini);
    // Gemini states the pause in the body and not in a Retry-After header. At 29.5 seconds, it's
    // long enough for the test to cancel while the service is still waiting.
    cloud.answer(cloud.questionPath(), R"({"error": {"details": [{"retryDelay": "29.5s"}]}})", 429);
    std::stop_source stop;
    Task<AIReply> reply = ask(cloud, stop.get_token());
    // Waits until the pause has begun. Stopping earlier could cancel the request itself, which is
    // a different path.
    EXPECT_TRUE(waitUntil([] { return WaitReason::shared().text().contains(u"Gemini"); }));
    stop.request_stop();
    expectFailure(cloud, std::move(reply), Kind::cancelled, "canceled");
    // The reason has to disappear along with the wait, or the user would go on reading that Gemini
    // is busy.
    EXPECT_EQ(WaitReason::shared().text(), QString());
    EXPECT_EQ(cloud.requests().size(), 1);
}

TEST(CloudServiceTest, ClassifiesProviderErrors)
{
    // Many rows share a status and differ only in the body, since the status alone doesn't settle
    // the kind. Status 400 from Anthropic can mean a prompt that's too long or an account without
    // credit. Status 429 from Gemini is a rate limit, but becomes exhausted when one of the
    // violated quotas is counted per day, even though the response suggests a retry after 38
    // seconds.
    const struct
    {
        AIProvider provider;
        int status;
        QByteArray body;
        Kind kind;
        // A part of the expected message. Where the body calls the model "x" and this says
        // "maker/model 1", the name must come from the service and not from the response. Other
        // rows expect the provider's own explanation to be passed on, such as the date on which
        // access returns.
        const char* text;
    } cases[] = {
        {anthropic, 401, R"({"type": "error", "error": {"type": "authentication_error", "message": "invalid token"}})",
         Kind::refused, "key"},
        {anthropic, 404, R"({"type": "error", "error": {"type": "not_found_error", "message": "model: x"}})",
         Kind::refused, "maker/model 1"},
        {anthropic, 400, R"({"type": "error", "error": {"type": "invalid_request_error",
            "message": "prompt is too long: 210000 tokens > 200000 maximum"}})",
         Kind::promptTooLarge, "too long"},
        {anthropic, 402, R"({"type": "error", "error": {"type": "billing_error", "message": "Pay"}})", Kind::exhausted,
         "credit"},
        {anthropic, 400, R"({"type": "error", "error": {"type": "invalid_request_error",
            "message": "Your credit balance is too low to access the Anthropic API."}})",
         Kind::exhausted, "credit"},
        {anthropic, 400, R"({"type": "error", "error": {"type": "invalid_request_error", "message":
            "You have reached your specified API usage limits. You will regain access on 2027-01-01 at 00:00 UTC."}})",
         Kind::exhausted, "2027-01-01"},
        {anthropic, 429, R"({"type": "error", "error": {"type": "rate_limit_error", "message": "Back at noon"}})",
         Kind::rateLimit, "reached the rate limit of Anthropic (Claude): Back at noon"},
        {anthropic, 529, R"({"type": "error", "error": {"type": "overloaded_error", "message": "Overloaded"}})",
         Kind::rateLimit, "overloaded"},
        {gemini, 400, R"({"error": {"code": 400, "message": "API key not valid.", "status": "INVALID_ARGUMENT",
            "details": [{"@type": "type.googleapis.com/google.rpc.ErrorInfo", "reason": "API_KEY_INVALID"}]}})",
         Kind::refused, "key"},
        {gemini, 404, R"({"error": {"code": 404, "message": "models/x is not found", "status": "NOT_FOUND"}})",
         Kind::refused, "maker/model 1"},
        {gemini, 400, R"({"error": {"code": 400, "status": "FAILED_PRECONDITION", "message":
            "The free tier isn't available in your country. Please enable billing."}})",
         Kind::refused, "enable billing"},
        {gemini, 400, R"({"error": {"code": 400, "status": "INVALID_ARGUMENT", "message":
            "The input token count (1200000) exceeds the maximum number of tokens allowed (1048576)."}})",
         Kind::promptTooLarge, "too long"},
        {gemini, 429, R"({"error": {"code": 429, "status": "RESOURCE_EXHAUSTED", "message": "Quota:\n* one"}})",
         Kind::rateLimit, "reached the rate limit of Google (Gemini)."},
        {gemini, 429,
         R"({"error": {"code": 429, "status": "RESOURCE_EXHAUSTED", "message": "Quota:\n* one", "details": [
            {"@type": "type.googleapis.com/google.rpc.QuotaFailure", "violations": [
                {"quotaId": "GenerateRequestsPerMinutePerProjectPerModel-FreeTier", "quotaValue": "10"},
                {"quotaId": "GenerateRequestsPerDayPerProjectPerModel-FreeTier", "quotaValue": "20"}]},
            {"@type": "type.googleapis.com/google.rpc.RetryInfo", "retryDelay": "38s"}]}})",
         Kind::exhausted, "today's requests"},
        {openAI, 401, R"({"error": {"message": "Incorrect API key", "type": "x", "code": "invalid_api_key"}})",
         Kind::refused, "key"},
        {openAI, 403, R"({"error": {"message": "Country not supported", "type": "x", "code": "y"}})", Kind::refused,
         "Country not supported"},
        {openAI, 404, R"({"error": {"message": "No such model", "type": "x", "code": "model_not_found"}})",
         Kind::refused, "maker/model 1"},
        {openAI, 400, R"({"error": {"message": "Too much", "type": "x", "code": "context_length_exceeded"}})",
         Kind::promptTooLarge, "too long"},
        {openAI, 429, R"({"error": {"message": "Slow down", "type": "tokens", "code": "rate_limit_exceeded"}})",
         Kind::rateLimit, "rate limit"},
        {openAI, 429, R"({"error": {"message": "You exceeded your quota", "type": "x", "code": "insufficient_quota"}})",
         Kind::exhausted, "credit"},
        {openAI, 429, R"({"error": {"message": "Your account is not active", "code": "billing_not_active"}})",
         Kind::exhausted, "account is not active"},
        {openAI, 400, R"({"error": {"message": "Invalid parameter", "type": "x", "code": null}})", Kind::other,
         "Invalid parameter"},
        {openAI, 500, "<html><body>Internal error</body></html>", Kind::other, "500"},
        {groq, 413, R"({"error": {"message": "Request too large", "type": "x", "code": "rate_limit_exceeded"}})",
         Kind::promptTooLarge, "too long"},
        {groq, 400, R"({"error": {"message": "The model `x` has been decommissioned and is no longer supported.",
            "type": "invalid_request_error", "code": "model_decommissioned"}})",
         Kind::refused, "groqModel"},
        {mistral, 401, R"({"detail": "Unauthorized"})", Kind::refused, "key"},
        {mistral, 400, R"({"object": "error", "message": "Invalid model: x", "type": "invalid_model", "code": "1500"})",
         Kind::refused, "maker/model 1"},
        {mistral, 400, R"({"object": "error", "type": "x", "code": "3051", "message":
            "Prompt contains 40000 tokens, too large for model with 32768 maximum context length"})",
         Kind::promptTooLarge, "too long"},
        {perplexity, 400, R"({"error": {"message": "Invalid model 'x'.", "type": "invalid_model", "code": 400}})",
         Kind::refused, "maker/model 1"},
    };
    for (const auto& [provider, status, body, kind, text] : cases) {
        Cloud cloud(provider);
        cloud.answer(cloud.questionPath(), body, status);
        expectFailure(cloud, ask(cloud), kind, text);
        // Only rateLimit leads to another request. The kind exhausted must not, although it can
        // arrive with the same status 429, because waiting for a few seconds doesn't bring back
        // credit or a daily quota.
        EXPECT_EQ(cloud.requests().size() > 1, kind == Kind::rateLimit) << "only a busy vendor may answer later";
    }
}

TEST(CloudServiceTest, RejectsUnexpectedResponses)
{
    // A web page in place of JSON suggests that something between the app and the provider
    // answered, so it's reported as a connection problem. A page with status 401 is the exception
    // and still counts as a refused key. JSON of an unknown shape and an empty body are reported
    // as unreadable.
    const struct
    {
        int status;
        QByteArray body;
        Kind kind;
        const char* text;
    } cases[] = {
        {200, "\n<!DOCTYPE html><title>Sign in to the hotel's network</title>", Kind::connection, "proxy"},
        {403, "<html><title>Blocked</title></html>", Kind::connection, "proxy"},
        {401, "<html><title>401 Authorization Required</title></html>", Kind::refused, "key"},
        {200, R"({"status": "ok"})", Kind::other, "read"},
        {200, R"([{"choices": 1}])", Kind::other, "read"},
        {200, "", Kind::other, "read"},
    };
    for (const AIProvider provider : dialects) {
        for (const auto& [status, body, kind, text] : cases) {
            Cloud cloud(provider);
            cloud.answer(cloud.questionPath(), body, status);
            expectFailure(cloud, ask(cloud), kind, text);
        }
    }
}

TEST(CloudServiceTest, ReportsBrokenOrSilentConnections)
{
    for (const AIProvider provider : dialects) {
        Cloud broken(provider);
        // The response stops in the middle of its JSON. This must be reported as a lost connection
        // and not as an answer that can't be read.
        broken.on(broken.questionPath()).send(R"({"choices": [)").breakOff();
        expectFailure(broken, ask(broken), Kind::connection, "connection");

        Cloud silent(provider, 500ms); // long enough to connect
        // A path without any answer keeps the connection open and silent, so only the time limit
        // can end the request.
        silent.on(silent.questionPath());
        expectFailure(silent, ask(silent), Kind::connection, "timed out");
        // Reporting the timeout isn't enough: the service also has to close the connection, or the
        // provider could go on working on an answer that nobody reads.
        EXPECT_TRUE(silent.waitUntilDisconnected());

        const ReservedPort port;
        // Uses a plain CloudService because a Cloud would bring its own server, and here nothing
        // may answer at the address.
        CloudService gone(vendorAt(port.url(), provider), u"secret"_s, modelName);
        expectFailure(gone, ask(gone), Kind::connection, "can't reach");
    }
}

TEST(CloudServiceTest, AllowsMoreTimeForCode)
{
    HttpServer server;
    server.on("/v1/chat/completions").pause(200ms).send(R"({"choices": [{"message": {"content": "Hi"}}]})").finish();
    CloudVendor vendor = vendorAt(server.url(), openAI);
    // Code keeps the 10 seconds from vendorAt while other tasks get 50 ms. The answer takes 200
    // ms, so the same response is in time for code and too late for an email.
    vendor.answerLimit.otherTasks = 50ms;
    CloudService cloud(vendor, u"secret"_s, modelName);
    EXPECT_EQ(await(cloud.formatText(u"hi"_s, {.appType = TextFormat::code})), u"Hi"_s);
    EXPECT_THROW(await(cloud.formatText(u"hi"_s, {.appType = TextFormat::email})), AIServiceError);
}

TEST(CloudServiceTest, DisconnectsWhenCanceled)
{
    for (const AIProvider provider : dialects) {
        Cloud cloud(provider);
        cloud.on(cloud.questionPath());
        std::stop_source stop;
        Task<AIReply> task = ask(cloud, stop.get_token());
        // The stop has to hit a request that has already reached the server. Otherwise, there
        // might be no connection whose closing could be checked.
        EXPECT_TRUE(cloud.waitForRequests());
        stop.request_stop();
        expectFailure(cloud, std::move(task), Kind::cancelled, "canceled");
        EXPECT_TRUE(cloud.waitUntilDisconnected());
    }
}

TEST(CloudServiceTest, RejectsAnswersWithoutUsableText)
{
    // A refusal outweighs text that has already arrived, so "First, mix" must not be returned as
    // if it were an answer. If the limit was reached before there was any text, the message says
    // so. An answer of nothing but a line break counts as empty.
    const struct
    {
        AIProvider provider;
        QByteArray body;
        const char* text;
    } cases[] = {
        {anthropic, R"({"content": [], "stop_reason": "refusal"})", "content policy"},
        {anthropic, R"({"content": [{"type": "text", "text": "First, mix"}], "stop_reason": "refusal"})",
         "content policy"},
        {anthropic, R"({"content": [{"type": "thinking", "thinking": "Hm"}], "stop_reason": "max_tokens"})", "limit"},
        {gemini, R"({"promptFeedback": {"blockReason": "SAFETY"}})", "content policy"},
        {gemini, R"({"candidates": [{"finishReason": "RECITATION"}]})", "content policy"},
        {gemini, R"({"candidates": [{"finishReason": "MAX_TOKENS", "content": {"role": "model"}}]})", "limit"},
        {openAI, R"({"choices": [{"finish_reason": "stop", "message": {"content": null, "refusal": "Sorry"}}]})",
         "content policy"},
        {openAI, R"({"choices": [{"finish_reason": "content_filter", "message": {"content": "First, mix"}}]})",
         "content policy"},
        {openAI, R"({"choices": [{"finish_reason": "length", "message": {"content": ""}}]})", "limit"},
        {groq, R"({"choices": [{"finish_reason": "stop", "message": {"content": "\n"}}]})", "empty"},
    };
    for (const auto& [provider, body, text] : cases) {
        Cloud cloud(provider);
        cloud.answer(cloud.questionPath(), body);
        expectFailure(cloud, ask(cloud), Kind::other, text);
    }
}

TEST(CloudServiceTest, LogsTruncationWithoutTheAnswer)
{
    // Static, because a message handler is a plain function pointer and its lambda can't capture a
    // local variable.
    static QStringList lines;
    const auto previous =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& line) { lines.append(line); });
    // The providers name the same event differently: max_tokens, MAX_TOKENS, model_length and
    // length. Unlike a cut-off reply without text, which is an error, these have some text to
    // return.
    const std::pair<AIProvider, QByteArray> cases[] = {
        {anthropic, R"({"content": [{"type": "text", "text": "func"}], "stop_reason": "max_tokens"})"},
        {gemini, R"({"candidates": [{"finishReason": "MAX_TOKENS", "content": {"parts": [{"text": "func"}]}}]})"},
        {mistral, R"({"choices": [{"finish_reason": "model_length", "message": {"content": "func"}}]})"},
        {openAI, R"({"choices": [{"finish_reason": "length", "message": {"content": "func"}}]})"},
    };
    for (const auto& [provider, body] : cases) {
        lines.clear();
        Cloud cloud(provider);
        cloud.answer(cloud.questionPath(), body);
        const AIReply reply = await(ask(cloud));
        EXPECT_EQ(reply.text, u"func"_s);
        EXPECT_TRUE(reply.isCutOff);
        // Compares the complete list, so the test also fails if the answer "func" is logged in
        // another line.
        EXPECT_EQ(lines, QStringList{u"The output limit cut off a reply from %1, model maker/model 1"_s.arg(
                             info(provider).name)});
    }
    // The handler applies to the whole process, so the previous one has to return before other
    // tests log something.
    qInstallMessageHandler(previous);
}

TEST(CloudServiceTest, ChecksTheConnectionWithoutAPrompt)
{
    for (const AIProviderInfo& info : aiProviders) {
        if (!isCloud(info.provider))
            continue;
        Cloud cloud(info.provider);
        cloud.answer(cloud.checkPath(), R"({"id": "maker/model 1"})");
        // The answers are used in the order in which they were added: the first check succeeds,
        // and the second one meets a rejected key.
        cloud.answer(cloud.checkPath(), "", 401);
        EXPECT_EQ(await(cloud.checkConnection()), std::nullopt);
        // value() throws if the check reports no problem, so a missing error fails the test too.
        EXPECT_THAT(await(cloud.checkConnection()).value().what(), HasSubstr("key"));
        EXPECT_EQ(cloud.requests().at(0).method, "GET");
    }
    Cloud cloud(anthropic);
    // Status 200 and the right name aren't enough. A model marked as retired has to be reported by
    // its name.
    cloud.answer(cloud.checkPath(), R"({"id": "maker/model 1", "lifecycle": "retired"})");
    EXPECT_THAT(await(cloud.checkConnection()).value().what(), HasSubstr("maker/model 1"));
}

TEST(CloudServiceTest, ReportsOnlyConfirmedKeysAsAccepted)
{
    // A key counts as accepted only if the response proves it. The 403 shows that the key may not
    // read models, and Perplexity's list doesn't confirm the key, so both give false without being
    // reported as connection errors.
    const struct
    {
        AIProvider provider;
        int status;
        QByteArray body;
        bool isAccepted;
    } cases[] = {
        {openAI, 200, R"({"id": "maker/model 1"})", true},
        {openAI, 403, R"({"error": {"message": "Missing scopes: api.model.read", "code": null}})", false},
        {perplexity, 200, R"({"data": []})", false},
    };
    for (const auto& [provider, status, body, isAccepted] : cases) {
        Cloud cloud(provider);
        cloud.answer(cloud.checkPath(), body, status);
        EXPECT_EQ(await(cloud.isKeyAccepted()), isAccepted);
        EXPECT_EQ(await(cloud.checkConnection()), std::nullopt) << "a restricted key can still generate text";
    }
    // The same status 403 as for the restricted key above, but with a web page as its body. That
    // points to a proxy, so this time the check must report an error.
    Cloud blocked(openAI);
    blocked.answer(blocked.checkPath(), "<html>Blocked</html>", 403);
    EXPECT_THAT(await(blocked.checkConnection()).value().what(), HasSubstr("proxy"));
}

TEST(CloudServiceTest, UsesTheDefaultModelUnlessOverridden)
{
    // Nothing is sent here. Leaving out the model selects the one from the catalog, and a given
    // name is taken as it is.
    EXPECT_EQ(cloudService(groq, u"secret"_s)->model(), ModelCatalog::defaultModel(groq));
    EXPECT_EQ(cloudService(groq, u"secret"_s, u"other"_s)->model(), u"other"_s);
}
