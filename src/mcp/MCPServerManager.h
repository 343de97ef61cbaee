#pragma once

#include "mcp/MCPServerConnection.h"
#include "platform/NetworkWatcher.h"

#include <QDeadlineTimer>

class EnterpriseConfigManager;
class MCPServerConfigStore;

struct MCPAvailableTool
{
    QString serverName;
    QStringList serverArguments;
    MCPToolDescriptor tool;
};

/// Keeps all enabled servers running, one for each name, and restarts a local server if it ends.
class MCPServerManager : public QObject
{
    Q_OBJECT

public:
    using Connection = std::shared_ptr<MCPServerConnection>;

    static MCPServerManager& shared();

    /// `second` is the unit of the pauses between restarts, so that tests can shorten them.
    explicit MCPServerManager(const EnterpriseConfigManager& rules, std::chrono::milliseconds second = 1s);

    /// Starts all enabled servers, and follows the store from now on: connects servers that are turned on or changed,
    /// and stops those that are turned off or deleted.
    void startEnabledServers(MCPServerConfigStore& store);
    /// Stops following the store, and disconnects all servers. Finishes when their processes have ended, after six
    /// seconds at most.
    Task<> shutdownAll();

    /// Starts the server if necessary, and returns its connection. Throws an Error if the server isn't turned on or
    /// can't be started.
    Task<Connection> ensureConnected(QString name, std::stop_token stop = {});
    /// Restarts servers that have failed, each at most twice a minute. Finishes when no server is starting anymore, or
    /// when the time limit is reached.
    Task<> reconnect(std::chrono::milliseconds limit, std::stop_token stop = {});

    /// Null unless the server is connected at the moment.
    Connection connection(const QString& name) const;
    /// The ID of the server with this name. Null if no such server is turned on.
    QUuid idOf(const QString& name) const;
    bool isStarting(const QString& name) const;
    /// Why the server isn't connected. Empty if nothing has gone wrong.
    QString lastError(const QString& name) const;
    /// The tools of all connected servers, sorted by the servers' names.
    QList<MCPAvailableTool> allAvailableTools() const;

Q_SIGNALS:
    /// A server is being started, or has connected, disconnected, or failed.
    void mcpServersChanged();
    void lastProcessEnded();

private:
    /// A server that should be running. This may change while a coroutine waits, so check `shouldRun` after every wait.
    struct Server
    {
        MCPServerConfig config;
        Connection connection = {}; ///< already set during the handshake
        bool isStarting = false;
        bool shouldRun = true;
        std::optional<Error> failure = {};
        bool hasTimedOut = false;
        std::stop_source restartStop = {}; ///< ends the current series of restarts
        QDeadlineTimer retryPause = {};    ///< how long `reconnect` waits before it tries again
    };

    void followStore();
    void networkJoined();
    Task<> startAndLog(std::shared_ptr<Server> server);
    Task<Connection> waitForStart(std::shared_ptr<Server> server, std::stop_token stop);
    Task<> startServer(std::shared_ptr<Server> server);
    Task<> restart(std::shared_ptr<Server> server);
    void disconnectServer(const QString& name);
    void dropConnection(Server& server);
    Task<> trackEndingProcess(Task<> end);

    const EnterpriseConfigManager& m_rules;
    const std::chrono::milliseconds m_second; ///< the unit of all pauses; shorter in tests
    MCPServerConfigStore* m_store = nullptr;  ///< null unless the manager follows a store
    QMap<QString, std::shared_ptr<Server>> m_servers;
    int m_endingProcesses = 0;
    std::unique_ptr<NetworkWatcher> m_network; ///< null unless the manager follows a store
};
