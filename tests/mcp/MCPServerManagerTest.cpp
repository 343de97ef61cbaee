/*
 * Runs the manager with real server processes. Tests change configurations in the store, which the
 * manager follows from SetUp() on, starting, restarting or stopping processes to match. They then
 * compare process ids, errors and log lines, and wait where a process ends or restarts in the
 * background. The last test leaves the manager aside and checks how the store treats
 * configurations imposed by an enterprise.
 */
#include "mcp/MCPServerManager.h"

#include "base/Json.h"
#include "base/ProcessAlive.h"
#include "config/EnterpriseConfigManager.h"
#include "mcp/Calls.h"
#include "mcp/MCPServerConfigStore.h"
#include "support/ScriptedSecretStore.h"
#include "support/ToolServer.h"

#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

namespace {
struct MCPServerManagerTest : testing::Test
{
    // The members below are built from those above them, so their order matters. The log comes
    // first to record until all the others are destroyed.
    RecordedLog log;
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    SettingsFile settings{folder.filePath(u"settings.json"_s)};
    EnterpriseConfigManager rules{rulesFile(), {}, settings};
    MCPServerConfigStore store{folder.path(), keychain};
    // Restart delays of 1, 2 and 4 seconds thus take milliseconds, while the log still names them
    // in seconds.
    static constexpr auto second = 1ms; ///< how long a second lasts for the manager
    MCPServerManager manager{rules, second};
    MCPServerConfig config = toolServer();

    QString rulesFile() const
    {
        const QString path = folder.filePath(u"rules.plist"_s);
        writeFile(path,
                  "<plist><dict><key>blockedMCPServers</key><array><string>shell</string></array></dict></plist>");
        return path;
    }

    void SetUp() override
    {
        // The store loads in the background, and the manager should start from its complete list.
        ASSERT_TRUE(waitUntil([this] { return store.isLoaded(); }));
        manager.startEnabledServers(store);
    }
    void TearDown() override { await(manager.shutdownAll()); }

    Connection connected() { return await(manager.ensureConnected(config.name)); }
    QByteArray process() { return call(connected(), "pid").c_str(); }
};
} // namespace

TEST_F(MCPServerManagerTest, RestartsServersWhenTheirSettingsChange)
{
    store.save(config);
    // Not awaited yet, so the next request arrives while the server may still be starting. Both
    // must get the same connection instead of starting two processes.
    auto early = manager.ensureConnected(config.name);
    const Connection running = connected();
    EXPECT_EQ(await(std::move(early)), running);
    EXPECT_EQ(manager.allAvailableTools().size(), 6);
    const QByteArray first = process();

    store.save({.name = u"other"_s});
    EXPECT_EQ(process(), first) << "changing another server shouldn't restart this one";
    config.args << u"changed"_s;
    store.save(config);
    const QByteArray second = process();
    // The new process can answer before the old one has ended, hence the wait.
    EXPECT_TRUE(waitUntil([&] { return !isAlive(first); }));

    store.remove(config.id);
    EXPECT_TRUE(manager.allAvailableTools().isEmpty());
    EXPECT_TRUE(waitUntil([&] { return !isAlive(second); }));
}

TEST_F(MCPServerManagerTest, ReportsInvalidAndBlockedServers)
{
    // The rule blocks "shell" in lowercase, so "Shell" tests that case is ignored.
    const std::pair<MCPServerConfig, std::string> cases[] = {
        {{.name = u"a"_s}, "MCP transport error: No command specified for stdio server 'a'"},
        {{.name = u"b"_s, .transportType = MCPTransportType::http},
         "MCP transport error: Invalid URL for HTTP server 'b'"},
        {{.name = u"Shell"_s, .command = u"sh"_s}, "MCP server 'Shell' is not allowed by enterprise policy"},
    };
    for (const auto& [server, text] : cases) {
        store.save(server);
        // Nothing is awaited after save(), so these errors must be found at once, without starting
        // a process. A later request for the connection repeats the same text.
        EXPECT_EQ(manager.lastError(server.name).toStdString(), text);
        EXPECT_EQ(outcomeOf(manager.ensureConnected(server.name)), text);
    }
}

TEST_F(MCPServerManagerTest, LimitsRestartsOfCrashedServers)
{
    // While a file exists at this path, the server fails to start. The test creates and deletes it
    // to choose whether a restart works.
    const QString broken = folder.filePath(u"broken"_s);
    config.env = {{u"BROKEN"_s, broken}};
    store.save(config);
    call(connected(), "exit");
    ASSERT_TRUE(log.gets("Successfully restarted 'scripted'"));

    // Leaves only the second crash in the log. Its attempts must start at 1 again, since the
    // restart before it succeeded.
    log.text.clear();
    writeFile(broken, "");
    call(connected(), "exit");
    ASSERT_TRUE(log.gets("Server 'scripted' exceeded max restart attempts (3)"));
    // The delay doubles with each attempt, and after the third the manager gives up. The dots
    // before "attempt" match the brackets.
    EXPECT_THAT(log.text, testing::ContainsRegex("in 1.0s .attempt 1/3.*in 2.0s .attempt 2/3.*in 4.0s .attempt 3/3"));
    EXPECT_TRUE(manager.allAvailableTools().isEmpty());

    QFile::remove(broken);
    // Asking for the connection starts the server even after the manager has given up, and success
    // clears the error.
    EXPECT_EQ(call(connected(), "echo"), "nothing");
    EXPECT_EQ(manager.lastError(config.name), QString());
}

TEST_F(MCPServerManagerTest, ReportsFailedStartsAndTriesAgain)
{
    const QString broken = folder.filePath(u"broken"_s);
    writeFile(broken, "");
    config.env = {{u"BROKEN"_s, broken}};
    store.save(config);
    await(manager.reconnect(patience));
    EXPECT_EQ(manager.lastError(config.name), u"MCP initialization failed: KeyError: No key is set"_s);

    QFile::remove(broken);
    // Each poll starts another reconnect() without waiting for it, until one has brought the
    // server up.
    EXPECT_TRUE(waitUntil([&] {
        start(manager.reconnect({}), "connecting");
        return manager.connection(config.name) != nullptr;
    }));
}

TEST_F(MCPServerManagerTest, IgnoresServersWithDuplicateNames)
{
    store.save(config);
    const Connection running = connected();
    // It has the same name but an id of its own. The server saved first keeps the name; once it is
    // removed, the other takes over without being saved again.
    MCPServerConfig other = toolServer();
    store.save(other);
    EXPECT_EQ(manager.connection(config.name), running);
    store.remove(config.id);
    EXPECT_EQ(connected()->config.id, other.id);
}

TEST_F(MCPServerManagerTest, DoesNotRestartDisabledServers)
{
    store.save(config);
    auto duringStart = manager.ensureConnected(config.name);
    // Disabling a server during its start must end the wait of those who asked for it, with an
    // error.
    store.setEnabled(config.id, false);
    EXPECT_EQ(outcomeOf(std::move(duringStart)), "MCP server is not connected");

    store.setEnabled(config.id, true);
    const Connection running = connected();
    log.text.clear();
    // Disables the server as soon as the manager reports a change after the crash, before a
    // restart is due. It runs once only, since disabling may itself report a change.
    QObject::connect(
        &manager, &MCPServerManager::mcpServersChanged, &store, [this] { store.setEnabled(config.id, false); },
        Qt::SingleShotConnection);
    call(running, "exit");
    ASSERT_TRUE(waitUntil([this] { return !manager.connection(config.name); }));
    // The first restart would come after 1 second, so 50 are enough to show that none happens. The
    // log was cleared above because the first start wrote this line too.
    EXPECT_TRUE(
        staysSo([this] { return log.text.find("Stdio transport connected") == std::string::npos; }, 50 * second));
}

TEST_F(MCPServerManagerTest, KillsUnresponsiveServersAtShutdown)
{
    store.save(toolServer({u"stubborn"_s}));
    const QByteArray stubborn = process();
    await(manager.shutdownAll());
    EXPECT_TRUE(log.gets("Force killing MCP server"));
    EXPECT_TRUE(waitUntil([&] { return !isAlive(stubborn); }));
    // After a shutdown, asking for a server must not start it again. TearDown() then shuts down a
    // second time, which must do no harm.
    EXPECT_EQ(outcomeOf(manager.ensureConnected(config.name)), "MCP server is not connected");
}

TEST_F(MCPServerManagerTest, LocksEnterpriseServersUntilWithdrawn)
{
    const QJsonObject json = Json::parseObject(R"({"id": "0F8FAD5B-D9CB-469F-A165-70867728950E", "name": "wiki",
        "transportType": "http", "url": "https://example.com/mcp", "headers": {"Key": "a,b"}})");
    // Opens a new store on the same folder, as a restart of the program would, with the given
    // imposed servers. Removing works only for a server that isn't locked, so the locked one is
    // still there for the next call.
    const auto stored = [&](const QJsonArray& imposed) {
        MCPServerConfigStore servers(folder.filePath(u"."_s), keychain, imposed);
        EXPECT_TRUE(waitUntil([&] { return servers.isLoaded(); }));
        const MCPServerConfig server = servers.cachedConfigs().value(0);
        EXPECT_EQ(servers.cachedConfigs().size(), 1);
        EXPECT_EQ(servers.remove(server.id), !server.isEnterpriseLocked);
        return server;
    };
    // The second entry lacks all but a name and must be skipped without affecting the first, hence
    // the single configuration expected above.
    const MCPServerConfig locked = stored({json, QJsonObject{{u"name"_s, u"unreadable"_s}}});
    EXPECT_TRUE(locked.isEnterpriseLocked && locked.isEnabled);
    // A server that is no longer imposed stays with its header values but is unlocked and
    // disabled, so it doesn't run until the user enables it.
    const MCPServerConfig withdrawn = stored({});
    EXPECT_FALSE(withdrawn.isEnterpriseLocked || withdrawn.isEnabled);
    EXPECT_EQ(withdrawn.headers.value(u"Key"_s), u"a,b"_s);
}
