#pragma once

#include "mcp/MCPError.h"
#include "mcp/protocol/MCPJSONRPC.h"

/// The version of the protocol that the handshake asks for.
inline constexpr char mcpProtocolVersion[] = "2025-11-25";

/// The way to one server, used for one connection. It lives in a `shared_ptr`, which its calls hold while they wait.
/// They throw an MCPError or an HttpError.
class MCPTransport : public std::enable_shared_from_this<MCPTransport>
{
public:
    virtual ~MCPTransport() = default;

    /// From `connect` until the server is known to be gone, or `disconnect`.
    virtual bool isConnected() const = 0;

    virtual Task<> connect() = 0;
    /// Numbers the request and returns its answer. Several may wait at once.
    virtual Task<MCPJSONRPCResponse> send(MCPJSONRPCRequest request, std::stop_token stop) = 0;
    virtual Task<> sendNotification(MCPJSONRPCNotification notification, std::stop_token stop) = 0;
    /// The server has answered the handshake with this version of the protocol.
    virtual void handshakeSucceeded(const QString& protocolVersion) = 0;
    /// Fails the waiting calls at once, and ends when nothing of the server runs here any more.
    virtual Task<> disconnect() = 0;

    /// Called when the server has ended by itself.
    std::function<void()> onLost;
};
