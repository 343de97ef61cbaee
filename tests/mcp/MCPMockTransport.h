#pragma once

#include "base/Json.h"
#include "mcp/transport/MCPTransport.h"

#include <QMap>

/// A server without a process. For each method, tests set the members of its answer. The key for a later page of a list
/// is "METHOD CURSOR".
struct MCPMockTransport : MCPTransport
{
    QMap<QString, QByteArray> answers{
        {QStringLiteral("initialize"), R"("result": {})"},
        {QStringLiteral("tools/list"), R"("result": {"tools": [{"description": "nameless"}, {"name": "tool"}]})"},
        {QStringLiteral("tools/call"), R"("result": {"content": [{"type": "text", "text": "called"}]})"}};

    bool isConnected() const override { return true; }
    Task<> connect() override { co_return; }
    Task<MCPJSONRPCResponse> send(MCPJSONRPCRequest request, std::stop_token) override
    {
        const QString cursor = request.params.value_or(QJsonObject())[u"cursor"].toString();
        const QString page = cursor.isEmpty() ? request.method : request.method + u' ' + cursor;
        co_return (co_await MCPServerMessage::read(R"({"jsonrpc": "2.0", )" + answers[page] + '}')).response.value();
    }
    Task<> sendNotification(MCPJSONRPCNotification, std::stop_token) override { co_return; }
    void handshakeSucceeded(const QString&) override {}
    Task<> disconnect() override { co_return; }
};
