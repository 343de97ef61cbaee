#pragma once

#include "mcp/MCPServerConfig.h"
#include "mcp/protocol/MCPToolCallResult.h"
#include "mcp/protocol/MCPToolDescriptor.h"
#include "mcp/transport/MCPTransport.h"

/// A connection to a server: the handshake, the list of tools, and tool calls. It's kept in a `shared_ptr`, which
/// pending calls hold on to. Don't use it again after `disconnect`. Failures are thrown as an Error.
class MCPServerConnection : public std::enable_shared_from_this<MCPServerConnection>
{
public:
    /// Creates the transport from the configuration. Throws an MCPError if that's not possible.
    explicit MCPServerConnection(const MCPServerConfig& config);
    MCPServerConnection(MCPServerConfig config, std::shared_ptr<MCPTransport> transport);

    const MCPServerConfig config;
    const std::shared_ptr<MCPTransport> transport;

    const QList<MCPToolDescriptor>& cachedTools() const { return m_tools; }

    /// Finishes when tools can be called.
    Task<> connect();
    /// If the server hasn't listed the tool or the arguments are too large, fails without sending anything.
    Task<MCPToolCallResult> callTool(QString name, QJsonObject arguments, std::stop_token stop = {});
    /// Takes effect immediately, and finishes when the server's process has ended.
    Task<> disconnect();

private:
    Task<> performHandshake(std::stop_token stop);
    Task<> refreshTools();
    Task<MCPJSONRPCResponse> sendInSession(MCPJSONRPCRequest request, std::stop_token stop);

    QList<MCPToolDescriptor> m_tools;
    int m_handshakes = 0;                ///< the number of successful handshakes
    std::optional<FirstEvent> m_renewal; ///< set while a new handshake replaces a lost session
};
