/*
 * Rebuilds a device's request for Ollama and passes the answer back, either as a whole or line by
 * line. Both ways take a place from the same `m_concurrency` before they contact Ollama, so
 * buffered and streamed requests share one limit. The streaming methods only prepare a response;
 * `runStreaming` does the work later, with its own stop token. For a judged chat, it holds back
 * the final frame until the judge has added to it.
 */
#include "companion/relay/CompanionOllamaRelay.h"

#include "ai/backends/ollama/OllamaServer.h"
#include "base/http/Http.h"
#include "base/Log.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;
using Response = CompanionHTTPResponse;

namespace {

// Names must be in lower case here, because `isForwarded` converts a header's name before it
// compares.
constexpr QByteArrayView strippedHeaders[] = {
    // These headers are only for this server.
    "authorization", "connection", "cookie", "expect", "host", "keep-alive", "proxy-authenticate",
    "proxy-authorization", "te", "trailer", "upgrade", "x-forwarded-for",
    // With a wrong length, Ollama would take the rest of the body for a second request, which could bypass the route
    // table.
    "content-length", "transfer-encoding",
    // Neither the relay nor the device could read compressed frames.
    "accept-encoding"};

constexpr qsizetype maxWriteSize = 64 << 10;

// The line break makes this a frame of its own, like the lines from Ollama.
constexpr char streamFailure[] = R"({"error":"bad_gateway","detail":"Upstream Ollama stream terminated unexpectedly."})"
                                 "\n";

bool isForwarded(const QByteArray& name, const QByteArray& value)
{
    // A line break in a value could otherwise start another header. The parameter is unsigned
    // because bytes from 0x80 up would be negative in a signed `char` and count as control
    // characters.
    const auto isControl = [](uchar byte) { return byte < 0x20 || byte == 0x7F; };
    return !name.isEmpty() && std::ranges::none_of(QByteArray(name + value), isControl) &&
           std::ranges::count(strippedHeaders, QByteArrayView(name.toLower())) == 0;
}

/// If the address in the settings is on another computer, returns the default one: the user may not have the right to
/// share that server.
QString ollamaOnThisComputer()
{
    const Settings& settings = Settings::shared();
    return settings.otherOllamaHost().isEmpty() ? settings.ollamaBaseURL() : QString();
}

} // namespace

CompanionOllamaRelay& CompanionOllamaRelay::shared()
{
    static auto* const instance = new CompanionOllamaRelay;
    return *instance;
}

CompanionOllamaRelay::CompanionOllamaRelay(std::optional<QString> ollamaBase, RelayLimits limits)
    : m_ollamaBase(std::move(ollamaBase)), m_limits(limits), m_concurrency(limits.maxRequests)
{
}

Task<Response> CompanionOllamaRelay::relayBuffered(CompanionHTTPRequest request, std::stop_token stop)
{
    try {
        // The place is held until the whole answer has arrived. If a stop ends the wait, the place
        // is empty and the method goes on to the 502 response.
        if (const ConcurrencyLimit::Place place = co_await m_concurrency.take(stop)) {
            const HttpResponse answer = co_await Http::fetch(buildUpstream(request, m_limits.listTimeout), stop);
            const QByteArray type = answer.headers.value("Content-Type");
            // Ollama's own error statuses pass through unchanged, but of its headers only the
            // content type does.
            co_return Response{.status = answer.status,
                               .headers = {{"Content-Type", type.isEmpty() ? "application/json"_ba : type}},
                               .body = answer.body};
        }
    } catch (const HttpError& error) {
        logLine(u"[Quorin] buffered relay failed: "_s + error.message());
    }
    co_return Response::refusal(502, u"bad_gateway"_s, u"Upstream Ollama is unreachable."_s);
}

Task<Response> CompanionOllamaRelay::relayStreaming(CompanionHTTPRequest request, std::stop_token)
{
    co_return streamed(request, std::nullopt);
}

Task<Response> CompanionOllamaRelay::relayChat(CompanionHTTPRequest request, std::stop_token)
{
    // Only the value "off", in upper or lower case, opts out. The header can't turn the judge on
    // if the settings have it off.
    const bool isJudged =
        request.header("X-Quor-Judge").toLower() != "off" && Settings::shared().judgePathEnabled(JudgmentPath::chat);
    co_return streamed(request, isJudged ? std::optional(JudgedChat(request.body)) : std::nullopt);
}

HttpRequest CompanionOllamaRelay::buildUpstream(const CompanionHTTPRequest& request,
                                                std::chrono::milliseconds silence) const
{
    QByteArrayList query;
    // Encoding each part again keeps its boundaries: a value "a&b" is sent as "a%26b" and doesn't
    // become two parameters.
    for (const auto [name, value] : request.query.asKeyValueRange())
        query.append(name.toPercentEncoding() + '=' + value.toPercentEncoding());
    const QByteArray target = query.isEmpty() ? request.path : QByteArray(request.path + '?' + query.join('&'));
    HttpRequest upstream{
        .method = request.method,
        .url = OllamaServer::request(m_ollamaBase.value_or(ollamaOnThisComputer()), QString::fromUtf8(target)).url,
        .body = request.body,
        .idleLimit = silence};
    for (const auto [name, value] : request.headers.asKeyValueRange()) {
        if (isForwarded(name, value))
            upstream.headers.append({name, value});
    }
    return upstream;
}

Response CompanionOllamaRelay::streamed(const CompanionHTTPRequest& request, std::optional<JudgedChat> chat)
{
    // Allow an hour at most: pictures have far more bytes than text, but the model reads them quickly.
    const auto reading = std::min<std::chrono::milliseconds>(request.body.size() * m_limits.timePerByte, 1h);
    // By default, a body of 60,000 bytes adds 20 minutes to the 5 minutes of permitted silence.
    // The limit of one hour is reached at 180,000 bytes.
    HttpRequest upstream = buildUpstream(request, m_limits.answerTimeout + reading);
    // The callable owns the upstream request and the chat, so it doesn't depend on `request`
    // staying alive. It keeps a plain pointer to this relay, which must outlive the response.
    Response response = Response::frames(
        std::bind_front(&CompanionOllamaRelay::runStreaming, this, std::move(upstream), std::move(chat)));
    response.headers.insert("Cache-Control", "no-store");
    return response;
}

Task<> CompanionOllamaRelay::runStreaming(HttpRequest upstream, std::optional<JudgedChat> chat,
                                          CompanionResponseWriter* writer, std::stop_token stop)
{
    ConcurrencyLimit::Place place = co_await m_concurrency.take(stop);
    if (!place)
        co_return;
    // Lines that arrive together are sent together, because each write is expensive. No line waits for another.
    QByteArray unsent;
    // Empties the buffer before the write, so the same lines can't be sent twice. In the loop, a
    // false result ends the relay.
    const auto send = [&] { return writer->write(std::exchange(unsent, {})); };
    try {
        HttpReply reply = co_await Http::open(std::move(upstream), stop);
        // The device gets status 200 regardless, so an error from Ollama can only reach it as part
        // of the body.
        if (reply.status() != 200)
            unsent = co_await reply.body();
        while (true) {
            // Ask for the next line before deciding whether to write. If it's already there, the
            // buffer keeps growing, up to 64 KiB; if not, what has been collected goes out before
            // the wait. Three lines that arrive at once thus need a single write.
            Task<std::optional<QByteArray>> next = reply.line();
            if ((!next.isReady() || unsent.size() >= maxWriteSize) && !co_await send())
                co_return;
            std::optional<QByteArray> line = co_await std::move(next);
            if (!line)
                break;
            if (chat && chat->addFrame(*line)) {
                place.reset(); // Ollama is finished, so the next request doesn't have to wait for the judge
                // Sends the lines before the final frame now, because the judge may take up to 90
                // seconds by default.
                co_await send();
                line = co_await chat->augmentedFinalFrame(*line, m_limits.judgeTimeout, stop);
            }
            unsent += *line + '\n';
        }
    } catch (const HttpError& error) {
        // After a cancellation, nothing more is written, not even the failure line.
        if (error.kind == HttpError::Kind::cancelled)
            co_return;
        logLine(u"[Quorin] %1streaming relay failed: %2"_s.arg(chat ? u"judged " : u"", error.message()));
        // Append rather than replace: lines that arrived before the failure may still be in the
        // buffer and must come first.
        unsent += streamFailure;
    }
    // Both a normal end and a failure get here, with the last lines still unsent.
    co_await send();
}
