#pragma once

#include "mcp/MCPServerConfig.h"
#include "mcp/protocol/MCPToolCallResult.h"
#include "mcp/protocol/MCPToolDescriptor.h"
#include "mcp/transport/MCPTransport.h"

/// One live connection to a server: the handshake, its tools and calls to them. It lives in a `shared_ptr`, which its
/// calls hold while they wait, and isn't used again after `disconnect`. Failures are thrown as an Error.
class MCPServerConnection : public std::enable_shared_from_this<MCPServerConnection>
{
public:
    /// With the transport that the configuration describes; throws an MCPError when it describes none.
    explicit MCPServerConnection(const MCPServerConfig& config);
    MCPServerConnection(MCPServerConfig config, std::shared_ptr<MCPTransport> transport);

    const MCPServerConfig config;
    const std::shared_ptr<MCPTransport> transport;

    const QList<MCPToolDescriptor>& cachedTools() const { return m_tools; }

    /// Ends when tools can be called.
    Task<> connect();
    /// Refuses a tool that the server hasn't listed, and arguments that are too large, without sending anything.
    Task<MCPToolCallResult> callTool(QString name, QJsonObject arguments, std::stop_token stop = {});
    /// Takes effect at once, and ends when the server's process has.
    Task<> disconnect();

private:
    Task<> shakeHands(std::stop_token stop);
    Task<> refreshTools();
    Task<MCPJSONRPCResponse> sendInSession(MCPJSONRPCRequest request, std::stop_token stop);

    QList<MCPToolDescriptor> m_tools;
    int m_handshakes = 0;                ///< that have succeeded
    std::optional<FirstEvent> m_renewal; ///< while a handshake replaces a lost session
};
