#include "mcp/MCPServerConnection.h"

#include "base/Json.h"
#include "base/Log.h"
#include "mcp/transport/MCPHTTPTransport.h"
#include "mcp/transport/MCPStdioTransport.h"

#include <QCoreApplication>
#include <QScopeGuard>
#include <QUrl>

using namespace Qt::StringLiterals;
using enum MCPError::Kind;

namespace {
constexpr qsizetype maxArgumentsBytes = 51'200;
constexpr qsizetype maxTextArgumentBytes = 10'240;
constexpr int maxPages = 100; // a faulty server may send an endless list

std::shared_ptr<MCPTransport> createTransport(const MCPServerConfig& config)
{
    if (config.transportType == MCPTransportType::http) {
        if (QUrl(config.url).host().isEmpty())
            throw MCPError(transportError, u"Invalid URL for HTTP server '%1'"_s.arg(config.name));
        return std::make_shared<MCPHTTPTransport>(config.url, config.headers, config.timeLimit());
    }
    if (config.command.isEmpty())
        throw MCPError(transportError, u"No command specified for stdio server '%1'"_s.arg(config.name));
    const ProcessCommand command{.program = config.command, .arguments = config.args, .environment = config.env};
    return std::make_shared<MCPStdioTransport>(command, config.timeLimit());
}

MCPJSONRPCRequest initializeRequest()
{
    const QString version = QCoreApplication::applicationVersion();
    const QJsonObject client{{u"name"_s, u"Quorin"_s}, {u"version"_s, version.isEmpty() ? u"1.0"_s : version}};
    return {u"initialize"_s, QJsonObject{{u"protocolVersion"_s, QLatin1String(mcpProtocolVersion)},
                                         {u"capabilities"_s, QJsonObject()},
                                         {u"clientInfo"_s, client}}};
}

void checkSize(const QJsonObject& arguments)
{
    if (Json::compact(arguments).size() > maxArgumentsBytes)
        throw MCPError(argumentTooLarge, QString::number(maxArgumentsBytes));
    for (const QJsonValue value : arguments) {
        if (value.toString().toUtf8().size() > maxTextArgumentBytes)
            throw MCPError(argumentTooLarge, QString::number(maxTextArgumentBytes));
    }
}
} // namespace

MCPServerConnection::MCPServerConnection(const MCPServerConfig& config)
    : MCPServerConnection(config, createTransport(config))
{
}

MCPServerConnection::MCPServerConnection(MCPServerConfig config, std::shared_ptr<MCPTransport> transport)
    : config(std::move(config)), transport(std::move(transport))
{
}

Task<> MCPServerConnection::connect()
{
    const auto self = shared_from_this();
    co_await transport->connect();
    co_await performHandshake({});
    co_await refreshTools();
}

Task<MCPToolCallResult> MCPServerConnection::callTool(QString name, QJsonObject arguments, std::stop_token stop)
{
    const auto self = shared_from_this();
    if (!transport->isConnected())
        throw MCPError(notConnected);
    if (std::ranges::find(std::as_const(m_tools), name, &MCPToolDescriptor::name) == m_tools.cend())
        throw MCPError(toolNotFound, name);
    checkSize(arguments);

    const MCPJSONRPCRequest request{u"tools/call"_s, QJsonObject{{u"name"_s, name}, {u"arguments"_s, arguments}}};
    const MCPJSONRPCResponse response = co_await sendInSession(request, stop);
    if (response.error)
        throw MCPError(toolCallFailed, response.error->message);
    if (!response.result || !response.result->isObject())
        throw MCPError(toolCallFailed, u"No result in tool call response"_s);
    const auto read = [result = response.result->toObject()] { return MCPToolCallResult::from(result); };
    if (response.isLarge)
        co_return co_await onWorker(read);
    co_return read();
}

Task<> MCPServerConnection::disconnect()
{
    Task<> end = transport->disconnect();
    m_tools.clear();
    logLine(u"[Quorin-MCP] Disconnected from '%1'"_s.arg(config.name));
    return end;
}

Task<> MCPServerConnection::performHandshake(std::stop_token stop)
{
    const MCPJSONRPCResponse response = co_await transport->send(initializeRequest(), stop);
    if (!response.result)
        throw MCPError(initializationFailed,
                       response.error ? response.error->message : u"No result in initialize response"_s);
    const QJsonValue& result = *response.result;
    if (!result.isObject())
        throw MCPError(initializationFailed, u"Invalid initialize result format"_s);

    transport->handshakeSucceeded(result[u"protocolVersion"].toString(QLatin1String(mcpProtocolVersion)));
    co_await transport->sendNotification({u"notifications/initialized"_s}, stop);
    ++m_handshakes;
    const QJsonValue server = result[u"serverInfo"];
    logLine(u"[Quorin-MCP] Initialized connection to '%1' (server: %2 v%3)"_s.arg(
        config.name, server[u"name"].toString(server.isObject() ? u"Unknown"_s : u"?"_s),
        server[u"version"].toString(u"?"_s)));
}

Task<> MCPServerConnection::refreshTools()
{
    QList<MCPToolDescriptor> tools;
    QString cursor;
    for (int page = 0; page < maxPages; ++page) {
        const auto pageParams = cursor.isEmpty() ? std::nullopt : std::optional(QJsonObject{{u"cursor"_s, cursor}});
        const MCPJSONRPCResponse response = co_await sendInSession({u"tools/list"_s, pageParams}, {});
        const QJsonValue result = response.result.value_or(QJsonValue());
        const auto listed = MCPToolDescriptor::listFrom(result);
        if (!listed)
            break;
        tools += *listed;
        const QString previous = std::exchange(cursor, result[u"nextCursor"].toString());
        if (cursor.isEmpty() || cursor == previous)
            break;
    }
    m_tools = tools;
    QStringList names;
    for (const MCPToolDescriptor& tool : tools)
        names << tool.name;
    logLine(
        u"[Quorin-MCP] '%1' has %2 tool(s): %3"_s.arg(config.name, QString::number(names.size()), names.join(u", "_s)));
}

/// If the server refuses a request because it was restarted, repeats it once after a new handshake. All such requests
/// share that handshake.
Task<MCPJSONRPCResponse> MCPServerConnection::sendInSession(MCPJSONRPCRequest request, std::stop_token stop)
{
    const int handshakes = m_handshakes;
    try {
        co_return co_await transport->send(request, stop);
    } catch (const MCPError& error) {
        if (error.kind != sessionLost)
            throw;
    }
    while (m_renewal)
        co_await m_renewal->future();
    if (m_handshakes == handshakes) {
        m_renewal.emplace();
        const QScopeGuard release([this] { (*std::exchange(m_renewal, std::nullopt))(true); });
        co_await performHandshake(stop);
    }
    co_return co_await transport->send(request, stop);
}
