#pragma once

#include "mcp/MCPError.h"
#include "mcp/protocol/MCPJSONRPC.h"

/// The protocol version that the handshake asks for.
inline constexpr char mcpProtocolVersion[] = "2025-11-25";

/// The communication with one server, used for a single connection. It's kept in a `shared_ptr`, which pending calls
/// hold on to. Calls throw an MCPError or an HttpError.
class MCPTransport : public std::enable_shared_from_this<MCPTransport>
{
public:
    virtual ~MCPTransport() = default;

    /// True from `connect` until `disconnect`, or until the server is gone.
    virtual bool isConnected() const = 0;

    virtual Task<> connect() = 0;
    /// Numbers the request and returns its answer. Several requests can be pending at once.
    virtual Task<MCPJSONRPCResponse> send(MCPJSONRPCRequest request, std::stop_token stop) = 0;
    virtual Task<> sendNotification(MCPJSONRPCNotification notification, std::stop_token stop) = 0;
    /// Called after the handshake, with the protocol version from the server's answer.
    virtual void handshakeSucceeded(const QString& protocolVersion) = 0;
    /// Pending calls fail immediately. Finishes when no part of the server is running on this computer anymore.
    virtual Task<> disconnect() = 0;

    /// Called if the server's process ends without being asked to.
    std::function<void()> onLost;
};
