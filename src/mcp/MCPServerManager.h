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

/// Keeps the servers running that are switched on, one for each name, and starts a local one again when it ends.
class MCPServerManager : public QObject
{
    Q_OBJECT

public:
    using Connection = std::shared_ptr<MCPServerConnection>;

    static MCPServerManager& shared();

    /// The pauses between restarts are multiples of `second`.
    explicit MCPServerManager(const EnterpriseConfigManager& rules, std::chrono::milliseconds second = 1s);

    /// Follows the store from now on: a server that is switched on or changed is connected, one that is switched off or
    /// deleted is stopped.
    void startEnabledServers(MCPServerConfigStore& store);
    /// Stops following and disconnects every server. Ends when their processes have, after five seconds at most.
    Task<> shutdownAll();

    /// Starts the server unless it runs or is being started. Throws an Error when it isn't switched on or fails.
    Task<Connection> ensureConnected(QString name, std::stop_token stop = {});
    /// Starts the servers again that have failed, each at most twice a minute. Ends when none is starting any more, or
    /// after the time.
    Task<> reconnect(std::chrono::milliseconds limit, std::stop_token stop = {});

    /// Null unless the server is connected now.
    Connection connection(const QString& name) const;
    /// The configuration behind the name; null when none is wanted.
    QUuid idOf(const QString& name) const;
    bool isStarting(const QString& name) const;
    /// Why the server isn't connected; empty when nothing has gone wrong.
    QString lastError(const QString& name) const;
    /// Of all connected servers, in the order of their names.
    QList<MCPAvailableTool> allAvailableTools() const;

Q_SIGNALS:
    /// A server is being started, or has come, gone or failed.
    void mcpServersChanged();
    void lastProcessEnded();

private:
    /// A configuration for as long as it is wanted. After each wait, `isWanted` tells whether that is still so.
    struct Server
    {
        MCPServerConfig config;
        Connection connection = {}; ///< also while its handshake runs
        bool isStarting = false;
        bool isWanted = true;
        std::optional<Error> failure = {};
        bool isSlow = false; ///< it failed by not answering in time
        std::stop_source restarts = {};
        QDeadlineTimer rest = {}; ///< before `reconnect` tries it again
    };

    void followStore();
    void networkJoined();
    Task<> startLogged(std::shared_ptr<Server> server);
    Task<Connection> joinStart(std::shared_ptr<Server> server, std::stop_token stop);
    Task<> startServer(std::shared_ptr<Server> server);
    Task<> restart(std::shared_ptr<Server> server);
    void disconnectServer(const QString& name);
    void dropConnection(Server& server);
    Task<> countUntilEnded(Task<> end);

    const EnterpriseConfigManager& m_rules;
    const std::chrono::milliseconds m_second;
    MCPServerConfigStore* m_store = nullptr; ///< while it is followed
    QMap<QString, std::shared_ptr<Server>> m_servers;
    int m_endingProcesses = 0;
    std::unique_ptr<NetworkWatcher> m_network; ///< while the store is followed
};
