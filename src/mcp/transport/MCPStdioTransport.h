#pragma once

#include "base/process/ProcessConversation.h"
#include "mcp/transport/MCPTransport.h"

#include <map>

/// A server that runs as a child process. Each line is a message.
class MCPStdioTransport : public MCPTransport
{
public:
    MCPStdioTransport(ProcessCommand command, std::chrono::milliseconds timeLimit);

    bool isConnected() const override { return m_process != nullptr; }
    Task<> connect() override;
    Task<MCPJSONRPCResponse> send(MCPJSONRPCRequest request, std::stop_token stop) override;
    Task<> sendNotification(MCPJSONRPCNotification notification, std::stop_token stop) override;
    void handshakeSucceeded(const QString&) override { m_serverOutput->isPrivate = true; }
    Task<> disconnect() override;

private:
    /// A pending request. It's a local variable of `send`.
    struct Call
    {
        FirstEvent end = {};
        std::variant<MCPError::Kind, MCPJSONRPCResponse> outcome = {};
    };

    /// What the server prints besides its messages.
    struct ServerOutput
    {
        bool isPrivate = false; ///< set after the handshake, because the output may then contain data from tool calls
        QByteArray errors = {}; ///< the end of the error output from before the handshake
        int linesToLog = 200;   ///< limits what is logged, because a server may print endlessly

        void addErrors(const QByteArray& piece);
        void log(const QString& line);
    };

    void write(const QByteArray& line);
    MCPError crashError() const;
    void completeRequest(qint64 id, decltype(Call::outcome) outcome);
    Task<> processIncomingData();
    void handleMessage(const MCPServerMessage& message);
    void handleProcessTermination();
    void stopProcess(MCPError::Kind pendingCallError);

    const ProcessCommand m_command;
    const std::chrono::milliseconds m_timeLimit;
    std::unique_ptr<ProcessConversation> m_process;
    std::optional<QFuture<bool>> m_processEnd;
    std::map<qint64, Call*> m_pendingRequests;
    qint64 m_nextRequestId = 1;
    bool m_isReading = false;
    bool m_wasDisconnected = false;
    const std::shared_ptr<ServerOutput> m_serverOutput =
        std::make_shared<ServerOutput>(); ///< the process may outlive this object
};
