#pragma once

#include "base/http/Http.h"
#include "mcp/transport/MCPTransport.h"

#include <QMap>

/// Talks to a server over HTTP. Each message is a POST request, answered by a JSON document or an event stream.
class MCPHTTPTransport : public MCPTransport
{
public:
    /// These headers override the standard ones.
    MCPHTTPTransport(QString url, QMap<QString, QString> headers, std::chrono::milliseconds timeLimit);

    bool isConnected() const override { return m_isConnected; }
    Task<> connect() override;
    /// Fails with `sessionLost` if the server no longer knows the session.
    Task<MCPJSONRPCResponse> send(MCPJSONRPCRequest request, std::stop_token stop) override;
    Task<> sendNotification(MCPJSONRPCNotification notification, std::stop_token stop) override;
    void handshakeSucceeded(const QString& protocolVersion) override;
    Task<> disconnect() override;

private:
    struct Session
    {
        QByteArray id = {};
        QByteArray protocolVersion = mcpProtocolVersion;
    };

    HttpRequest post(const QByteArray& message, const Session& session) const;
    Task<MCPJSONRPCResponse> exchange(MCPJSONRPCRequest request, std::stop_token stop);
    Task<MCPJSONRPCResponse> readEvents(HttpReply reply, std::stop_token stop);

    const QString m_url;
    const QMap<QString, QString> m_customHeaders;
    const std::chrono::milliseconds m_timeLimit;
    Session m_session;
    qint64 m_nextRequestId = 1;
    bool m_isConnected = false;
    std::stop_source m_disconnectStop;
};
