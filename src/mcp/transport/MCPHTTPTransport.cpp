#include "mcp/transport/MCPHTTPTransport.h"

#include "base/EitherStop.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/text/Text.h"

#include <QDeadlineTimer>
#include <QUrl>

using namespace Qt::StringLiterals;
using enum MCPError::Kind;

namespace {
constexpr auto notificationLimit = 60s;
constexpr qsizetype maxErrorBodySize = 500;

/// Where and when to continue a stream that the server closed before sending the answer.
struct Continuation
{
    QByteArray lastEventId = {};
    std::chrono::milliseconds pause = 1s;
};

/// Returns the data of the next event that has any, or nothing at the end of the stream.
Task<std::optional<QByteArray>> nextEvent(HttpReply* reply, Continuation* continuation)
{
    QByteArrayList data;
    while (std::optional<QByteArray> line = co_await reply->line()) {
        if (line->startsWith("id:")) {
            continuation->lastEventId = line->sliced(3).trimmed();
        } else if (line->startsWith("retry:")) {
            continuation->pause = std::chrono::milliseconds(line->sliced(6).trimmed().toUInt());
        } else if (line->startsWith("data:")) {
            if (!QByteArrayView(line->remove(0, 5)).trimmed().isEmpty())
                data << *line;
        } else if (line->trimmed().isEmpty() && !data.isEmpty()) {
            break;
        }
    }
    if (data.isEmpty())
        co_return std::nullopt;
    co_return data.size() == 1 ? data.first() : data.join('\n'); // a single line can be long, so it isn't copied
}

QString refusalText(int status, const QByteArray& body)
{
    const QString text = body.isValidUtf8() ? firstCharacters(QString::fromUtf8(body), maxErrorBodySize) : QString();
    const QString answer = u"HTTP %1: %2"_s.arg(QString::number(status), text);
    return status == 401 || status == 403 ? answer + u'\n' + qtTrId("mcp.error.keyMissing") : answer;
}
} // namespace

MCPHTTPTransport::MCPHTTPTransport(QString url, QMap<QString, QString> headers, std::chrono::milliseconds timeLimit)
    : m_url(std::move(url)), m_customHeaders(std::move(headers)), m_timeLimit(timeLimit)
{
}

Task<> MCPHTTPTransport::connect()
{
    m_isConnected = true;
    m_disconnectStop = {};
    // Only log the host. With some hosted servers, the rest of the URL contains the API key.
    const auto hostOnly = QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment;
    co_return logLine(u"[Quorin-MCP] HTTP transport ready: "_s + QUrl(m_url).toString(hostOnly));
}

Task<MCPJSONRPCResponse> MCPHTTPTransport::send(MCPJSONRPCRequest request, std::stop_token stop)
{
    const auto self = shared_from_this();
    const EitherStop eitherStop(stop, m_disconnectStop.get_token());
    try {
        co_return co_await exchange(request, eitherStop.token());
    } catch (const JsonError& error) {
        throw MCPError(transportError, u"Failed to decode response: "_s + error.message());
    } catch (const HttpError& error) {
        if (error.kind == HttpError::Kind::cancelled)
            throw MCPError(stop.stop_requested() ? cancelled : notConnected);
        throw;
    }
}

Task<> MCPHTTPTransport::sendNotification(MCPJSONRPCNotification notification, std::stop_token stop)
{
    const EitherStop eitherStop(stop, m_disconnectStop.get_token());
    HttpRequest request = post(notification.encoded(), m_session);
    request.idleLimit = request.totalLimit = notificationLimit;
    co_await Http::open(request, eitherStop.token());
}

void MCPHTTPTransport::handshakeSucceeded(const QString& protocolVersion)
{
    m_session.protocolVersion = protocolVersion.toUtf8();
}

Task<> MCPHTTPTransport::disconnect()
{
    m_session = {};
    m_disconnectStop.request_stop();
    if (std::exchange(m_isConnected, false))
        logLine(u"[Quorin-MCP] HTTP transport disconnected"_s);
    co_return;
}

HttpRequest MCPHTTPTransport::post(const QByteArray& message, const Session& session) const
{
    if (!m_isConnected)
        throw MCPError(notConnected);
    HttpHeaders headers{{"Content-Type", "application/json"},
                        {"Accept", "application/json, text/event-stream"},
                        {"MCP-Protocol-Version", session.protocolVersion}};
    if (!session.id.isEmpty())
        headers.emplaceBack("MCP-Session-Id", session.id);
    for (const auto& [key, value] : m_customHeaders.asKeyValueRange()) {
        const QByteArray name = key.toUtf8();
        headers.removeIf([&](const auto& header) { return name.compare(header.first, Qt::CaseInsensitive) == 0; });
        headers.emplaceBack(name, value.toUtf8());
    }
    return {.method = "POST",
            .url = m_url,
            .headers = headers,
            .body = message,
            .idleLimit = m_timeLimit,
            .totalLimit = 2 * m_timeLimit};
}

Task<MCPJSONRPCResponse> MCPHTTPTransport::exchange(MCPJSONRPCRequest request, std::stop_token stop)
{
    // Keep a lost session until a handshake replaces it. That way, if the handshake fails, the next call is refused
    // again and triggers a new one.
    const bool isHandshake = request.method == u"initialize"_s;
    const Session session = isHandshake ? Session() : m_session;
    HttpReply reply = co_await Http::open(post(request.encoded(m_nextRequestId++), session), stop);

    const bool isRefused = reply.status() < 200 || reply.status() > 299;
    const QByteArray id = reply.headers().value("MCP-Session-Id");
    // Any answer may bring a new ID, but one that belongs to an earlier session must not replace the current ID.
    if ((isHandshake && !isRefused) || (!id.isEmpty() && session.id == m_session.id))
        m_session.id = id;
    if (isRefused) {
        // The protocol requires 404, but its own reference server sends 400.
        const bool isSessionLost = !session.id.isEmpty() && (reply.status() == 404 || reply.status() == 400);
        const QByteArray body = co_await reply.body();
        throw MCPError(isSessionLost ? sessionLost : transportError, refusalText(reply.status(), body));
    }

    if (reply.headers().value("Content-Type").toLower().startsWith("text/event-stream"))
        co_return co_await readEvents(std::move(reply), stop);
    const MCPServerMessage message = co_await MCPServerMessage::read(co_await reply.body());
    if (!message.response)
        throw JsonError(u"the reply isn't a JSON-RPC response"_s);
    co_return *message.response;
}

/// During a long call, a server may close the stream, and expect the client to reconnect for the rest.
Task<MCPJSONRPCResponse> MCPHTTPTransport::readEvents(HttpReply reply, std::stop_token stop)
{
    Continuation continuation;
    QDeadlineTimer patience(2 * m_timeLimit);
    while (reply.status() == 200) {
        const QByteArray previousEventId = continuation.lastEventId;
        while (const std::optional<QByteArray> event = co_await nextEvent(&reply, &continuation)) {
            const MCPServerMessage message = co_await MCPServerMessage::read(*event);
            if (message.response)
                co_return *message.response;
            if (message.reply)
                co_await Http::open(post(*message.reply, m_session), stop);
        }
        if (continuation.lastEventId != previousEventId)
            patience.setRemainingTime(2 * m_timeLimit);
        if (continuation.lastEventId.isEmpty() || patience.hasExpired())
            break;
        co_await sleepFor(std::clamp<std::chrono::milliseconds>(continuation.pause, 50ms, m_timeLimit), stop);
        HttpRequest request = post({}, m_session);
        request.method = "GET";
        request.headers.emplaceBack("Last-Event-ID", continuation.lastEventId);
        reply = co_await Http::open(request, stop);
    }
    throw JsonError(u"the event stream ended without a response"_s);
}
