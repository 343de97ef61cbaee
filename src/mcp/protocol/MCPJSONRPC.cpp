/*
 * Encodes the client's messages and sorts what a server sends. `MCPServerMessage::read` parses the
 * text, on a worker thread if it is large, and returns a response or, for a request, the finished
 * reply that the caller only has to send. Input that isn't a valid message ends in a JsonError.
 */
#include "mcp/protocol/MCPJSONRPC.h"

#include "base/Json.h"

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype largeMessage = 256 * 1024;
constexpr int methodNotFound = -32601;

QByteArray encode(QJsonObject message)
{
    message.insert(u"jsonrpc", u"2.0"_s);
    return Json::compact(message);
}

/// The client doesn't declare any capabilities, so it only has to answer pings.
QByteArray replyTo(const QJsonObject& request)
{
    // The ID goes back just as it came, since a server may use text as well as numbers.
    if (request[u"method"] == u"ping"_s)
        return encode({{u"id"_s, request[u"id"]}, {u"result"_s, QJsonObject()}});
    const QJsonObject error{{u"code"_s, methodNotFound}, {u"message"_s, u"Method not found"_s}};
    return encode({{u"id"_s, request[u"id"]}, {u"error"_s, error}});
}

bool hasValue(const QJsonValue& value)
{
    // Treats null like a missing member, so `"error": null` next to a result isn't taken for an
    // error.
    return !value.isUndefined() && !value.isNull();
}

MCPJSONRPCResponse responseOf(const QJsonObject& message)
{
    MCPJSONRPCResponse response;
    if (const QJsonValue id = message[u"id"]; hasValue(id)) {
        // Our own IDs are integers, so an ID of another kind can't belong to a request of ours.
        if (!Json::isInteger(id))
            throw JsonError(u"\"id\" is not an integer"_s);
        response.id = id.toInteger();
    }
    if (const QJsonValue result = message[u"result"]; hasValue(result))
        response.result = result;
    if (const QJsonValue error = message[u"error"]; hasValue(error)) {
        if (!Json::isInteger(error[u"code"]) || !error[u"message"].isString())
            throw JsonError(u"\"error\" has no code or message"_s);
        response.error = {error[u"code"].toInteger(), error[u"message"].toString()};
    }
    return response;
}

MCPServerMessage parse(const QByteArray& text)
{
    const QJsonObject message = Json::parseObject(text);
    if (!message[u"jsonrpc"].isString())
        throw JsonError(u"\"jsonrpc\" is missing"_s);
    // A server numbers its own requests, so an ID in one of them has nothing to do with ours.
    if (!message.contains(u"method"))
        return {responseOf(message), {}};
    // Without an ID the message is a notification, which must not be answered.
    return {{}, hasValue(message[u"id"]) ? std::optional(replyTo(message)) : std::nullopt};
}
} // namespace

QByteArray MCPJSONRPCRequest::encoded(qint64 id) const
{
    QJsonObject message{{u"id"_s, id}, {u"method"_s, method}};
    if (params)
        message.insert(u"params", *params);
    return encode(message);
}

QByteArray MCPJSONRPCNotification::encoded() const
{
    return encode({{u"method"_s, method}});
}

Task<MCPServerMessage> MCPServerMessage::read(QByteArray text)
{
    if (text.size() < largeMessage)
        co_return parse(text);
    // The lambda holds its own copy of the text, because it runs on another thread while this
    // coroutine is suspended.
    MCPServerMessage message = co_await onWorker([text] { return parse(text); });
    if (message.response)
        message.response->isLarge = true;
    co_return message;
}
