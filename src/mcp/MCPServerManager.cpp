#include "mcp/MCPServerManager.h"

#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"
#include "mcp/MCPServerConfigStore.h"

using namespace Qt::StringLiterals;
using enum MCPError::Kind;

namespace {
constexpr int maxRestartAttempts = 3;
}

MCPServerManager& MCPServerManager::shared()
{
    static auto* const instance = new MCPServerManager(EnterpriseConfigManager::shared());
    return *instance;
}

MCPServerManager::MCPServerManager(const EnterpriseConfigManager& rules, std::chrono::milliseconds second)
    : m_rules(rules), m_second(second)
{
}

void MCPServerManager::startEnabledServers(MCPServerConfigStore& store)
{
    m_store = &store;
    if (!m_network) {
        m_network = std::make_unique<NetworkWatcher>();
        connect(m_network.get(), &NetworkWatcher::joined, this, &MCPServerManager::networkJoined);
    }
    connect(m_store, &SealedTable::changed, this, &MCPServerManager::followStore, Qt::UniqueConnection);
    followStore();
}

Task<> MCPServerManager::shutdownAll()
{
    if (m_store) {
        std::exchange(m_store, nullptr)->disconnect(this);
        m_network.reset();
        for (const QString& name : m_servers.keys())
            disconnectServer(name);
        logLine(u"[Quorin-MCP] All MCP servers shut down"_s);
    }
    if (m_endingProcesses > 0) // processes that don't end are killed after five seconds
        co_await happened(this, &MCPServerManager::lastProcessEnded, 6s);
}

Task<MCPServerManager::Connection> MCPServerManager::ensureConnected(QString name, std::stop_token stop)
{
    if (!m_servers.contains(name))
        throw MCPError(notConnected);
    if (Connection running = connection(name))
        co_return running;
    co_return co_await waitForStart(m_servers.value(name), stop);
}

void MCPServerManager::networkJoined()
{
    // Looking up names only works a moment after the computer has received its address.
    callAfter(3 * m_second, m_network.get(), [this] {
        for (const std::shared_ptr<Server>& server : std::as_const(m_servers))
            server->retryPause = {};
        start(reconnect({}), "connecting to MCP servers");
    });
}

Task<> MCPServerManager::reconnect(std::chrono::milliseconds limit, std::stop_token stop)
{
    for (const std::shared_ptr<Server>& server : m_servers.values()) {
        if (!server->isStarting && server->failure && server->retryPause.hasExpired()) {
            server->retryPause.setRemainingTime(30 * m_second);
            start(startAndLog(server), "starting an MCP server");
        }
    }
    const auto areStarting = [this] {
        return std::ranges::any_of(m_servers, [](const auto& server) { return server->isStarting; });
    };
    const QDeadlineTimer deadline(limit);
    while (areStarting() && !deadline.hasExpired() && !stop.stop_requested())
        co_await happened(this, &MCPServerManager::mcpServersChanged,
                          std::chrono::milliseconds(deadline.remainingTime()), stop);
}

QUuid MCPServerManager::idOf(const QString& name) const
{
    const std::shared_ptr<Server> server = m_servers.value(name);
    return server ? server->config.id : QUuid();
}

bool MCPServerManager::isStarting(const QString& name) const
{
    const std::shared_ptr<Server> server = m_servers.value(name);
    return server && server->isStarting;
}

MCPServerManager::Connection MCPServerManager::connection(const QString& name) const
{
    const std::shared_ptr<Server> server = m_servers.value(name);
    return server && !server->isStarting ? server->connection : nullptr;
}

QString MCPServerManager::lastError(const QString& name) const
{
    const std::shared_ptr<Server> server = m_servers.value(name);
    return server && server->failure ? server->failure->message() : QString();
}

QList<MCPAvailableTool> MCPServerManager::allAvailableTools() const
{
    QList<MCPAvailableTool> tools;
    for (const QString& name : m_servers.keys()) {
        if (const Connection running = connection(name)) {
            for (const MCPToolDescriptor& tool : running->cachedTools())
                tools.append({name, running->config.args, tool});
        }
    }
    return tools;
}

void MCPServerManager::followStore()
{
    QMap<QString, MCPServerConfig> configs;
    for (const MCPServerConfig& config : m_store->enabledConfigs()) {
        // If several servers have the same name, the one that is already running stays.
        const bool isRunning = m_servers.contains(config.name) && m_servers[config.name]->config.id == config.id;
        if (isRunning || !configs.contains(config.name))
            configs.insert(config.name, config);
    }
    for (const QString& name : m_servers.keys()) {
        if (!configs.contains(name) || configs[name] != m_servers[name]->config)
            disconnectServer(name);
    }
    for (const MCPServerConfig& config : std::as_const(configs)) {
        if (!m_servers.contains(config.name))
            start(startAndLog(*m_servers.insert(config.name, std::make_shared<Server>(config))),
                  "starting an MCP server");
    }
}

Task<> MCPServerManager::startAndLog(std::shared_ptr<Server> server)
{
    // A server from npm is downloaded when it first starts. If that takes too long, the next attempt continues the
    // download.
    constexpr int maxSlowStarts = 4;
    int starts = 0;
    do
        co_await startServer(server);
    while (server->shouldRun && server->failure && server->hasTimedOut && !server->isStarting &&
           ++starts < maxSlowStarts);
    if (server->shouldRun && server->failure)
        logLine(u"[Quorin-MCP] Failed to start server '%1': %2"_s.arg(server->config.name, server->failure->message()));
}

/// The server continues to start even if a caller stops waiting for it.
Task<MCPServerManager::Connection> MCPServerManager::waitForStart(std::shared_ptr<Server> server, std::stop_token stop)
{
    if (!server->isStarting)
        start(startServer(server), "starting an MCP server");
    while (server->isStarting && server->shouldRun && !stop.stop_requested())
        co_await happened(this, &MCPServerManager::mcpServersChanged, forever, stop);
    if (server->connection && !server->isStarting)
        co_return std::as_const(server->connection);
    if (server->shouldRun && !server->isStarting)
        throw *server->failure;
    throw MCPError(server->shouldRun ? cancelled : notConnected);
}

/// Starts a server. Afterward, it has either a connection or a failure, unless it's no longer needed.
Task<> MCPServerManager::startServer(std::shared_ptr<Server> server)
{
    server->isStarting = true;
    server->hasTimedOut = false;
    Q_EMIT mcpServersChanged();
    try {
        if (!m_rules.isMCPServerAllowed(server->config.name))
            throw MCPError(serverNotAllowed, server->config.name);
        const Connection connection = server->connection = std::make_shared<MCPServerConnection>(server->config);
        co_await connection->connect();
        if (!connection->transport->isConnected())
            throw MCPError(serverCrashed);
        connection->transport->onLost = [this, server = std::weak_ptr(server)] {
            start(restart(server.lock()), "restarting an MCP server");
        };
        server->failure.reset();
        server->restartStop.request_stop();
    } catch (const Error& error) {
        if (!server->shouldRun)
            co_return;
        const auto* const reason = dynamic_cast<const MCPError*>(&error);
        server->hasTimedOut = reason && reason->kind == timeout;
        server->failure = error;
        dropConnection(*server);
    }
    server->isStarting = false;
    Q_EMIT mcpServersChanged();
}

Task<> MCPServerManager::restart(std::shared_ptr<Server> server)
{
    const QString name = server->config.name;
    const std::stop_token stop = (server->restartStop = {}).get_token();
    server->failure = MCPError(serverCrashed);
    dropConnection(*server);
    Q_EMIT mcpServersChanged();

    for (int attempt = 1; attempt <= maxRestartAttempts; ++attempt) {
        const int seconds = 1 << (attempt - 1);
        logLine(u"[Quorin-MCP] Restarting '%1' in %2.0s (attempt %3/%4)"_s.arg(
            name, QString::number(seconds), QString::number(attempt), QString::number(maxRestartAttempts)));
        co_await sleepFor(seconds * m_second, stop);
        if (stop.stop_requested())
            co_return;
        try {
            co_await waitForStart(server, {});
            co_return logLine(u"[Quorin-MCP] Successfully restarted '%1'"_s.arg(name));
        } catch (const Error& error) {
            logLine(u"[Quorin-MCP] Restart failed for '%1': %2"_s.arg(name, error.message()));
        }
        co_await sleepFor(2 * m_second, stop);
        if (stop.stop_requested())
            co_return;
    }
    logLine(u"[Quorin-MCP] Server '%1' exceeded max restart attempts (%2)"_s.arg(name,
                                                                                 QString::number(maxRestartAttempts)));
    Q_EMIT mcpServersChanged();
}

void MCPServerManager::disconnectServer(const QString& name)
{
    const std::shared_ptr<Server> server = m_servers.take(name);
    server->shouldRun = false;
    server->restartStop.request_stop();
    dropConnection(*server);
    Q_EMIT mcpServersChanged();
}

void MCPServerManager::dropConnection(Server& server)
{
    if (const Connection connection = std::exchange(server.connection, nullptr))
        start(trackEndingProcess(connection->disconnect()), "disconnecting an MCP server");
}

Task<> MCPServerManager::trackEndingProcess(Task<> end)
{
    ++m_endingProcesses;
    co_await std::move(end);
    if (--m_endingProcesses == 0)
        Q_EMIT lastProcessEnded();
}
