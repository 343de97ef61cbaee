// ToolServerBench NODE_MODULES: calls the reference MCP server and compares the time with that of the SDK's own client,
// reads a huge reply, and shows what's left behind after a server was killed 200 times. NODE_MODULES has the packages
// of tests/mcp/slow/servers. Start it in the root of the repository.
#include "base/Files.h"
#include "base/process/Process.h"
#include "BenchApplication.h"
#include "config/EnterpriseConfigManager.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "ProcessUse.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "support/ToolServer.h"
#include "Timing.h"

#include <csignal>
#include <malloc.h>
#include <QElapsedTimer>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
Task<> compareCalls(QString modules)
{
    const QString script = modules + u"/@modelcontextprotocol/server-everything/dist/index.js"_s;
    const auto server = std::make_shared<MCPServerConnection>(MCPServerConfig{.command = u"node"_s, .args = {script}});
    // Connecting, which starts the Node process, happens before the clock runs.
    co_await server->connect();
    QElapsedTimer clock;
    clock.start();
    // Each call waits for the previous answer, so this measures round trips rather than parallel
    // throughput.
    for (int call = 0; call < 1000; ++call)
        co_await server->callTool(u"echo"_s, {{u"message"_s, u"hello"_s}});
    const qint64 ours = clock.elapsed();
    co_await server->disconnect();
    // The SDK's client measures itself and prints its milliseconds, so the time to start Node
    // isn't mixed in. It runs after the first connection has closed, so the two don't compete.
    const auto sdk = co_await runProcess({u"node"_s, {u"bench/services/sdk-client.mjs"_s, modules, script}});
    printf("1,000 calls: %lld ms, the SDK's client %s ms\n", ours, sdk.output.trimmed().constData());
}

void receiveFiftyMegabytes()
{
    const auto server = std::make_shared<MCPServerConnection>(toolServer());
    await(server->connect());
    // Processor time of this thread excludes the time spent waiting for the server to compose its
    // reply.
    double longest = 0, lastTick = processorMilliseconds(Threads::thisOne);
    // Records the processor time since the previous tick. The timer can only fire when control
    // returns to the event loop, so a long stretch between ticks is a stretch of blocking.
    const auto tick = [&] {
        const double before = std::exchange(lastTick, processorMilliseconds(Threads::thisOne));
        longest = std::max(longest, lastTick - before);
    };
    QTimer ticks;
    ticks.callOnTimeout(tick);
    ticks.start(1ms);
    // Ten characters repeated 5,000,000 times make up the 50 MB.
    await(server->callTool(u"echo"_s, {{u"text"_s, u"0123456789"_s}, {u"times"_s, 5'000'000}}));
    // Counts the stretch since the last timer event, which might be the longest.
    tick();
    printf("a reply of 50 MB holds up the event loop for %.0f ms of processor time\n", longest);
    await(server->disconnect());
}

void printHoldings(const char* when)
{
    await(sleepFor(200ms)); // until the ended processes are reaped
    // The kernel writes a space after each process ID, so "812 815 " means two children. The list
    // covers those started by this thread.
    const QByteArray children = readFile(u"/proc/thread-self/children"_s);
    // `uordblks` is the memory in use by allocations, so freed blocks that the allocator keeps
    // don't look like a leak.
    printf("%s: %lld processes, %lld descriptors, %zu kB of heap\n", when, children.count(' '),
           ProcessUse::of().openFiles, mallinfo2().uordblks / 1024);
}

void killAndRestart()
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const SettingsFile settings(folder.filePath(u"settings.json"_s));
    const EnterpriseConfigManager rules({}, {}, settings);
    MCPServerConfigStore store(folder.path(), keychain);
    MCPServerManager manager(rules, 1ms);
    const MCPServerConfig config = toolServer();
    // The manager starts what it finds in the store, so the server has to be saved there first.
    store.save(config);
    manager.startEnabledServers(store);

    const auto rounds = [&](int count) {
        while (count-- > 0) {
            // Holding on to the old connection makes it possible to see below that this one has
            // ended.
            const auto server = await(manager.ensureConnected(config.name));
            // The server reports its own process ID, so the signal hits exactly the process behind
            // this connection.
            kill(std::stoi(await(server->callTool(u"pid"_s, {})).textOutput().toStdString()), SIGKILL);
            // Waits until the old transport has noticed the death and the manager has a connection
            // under that name, so that the next round doesn't begin too early.
            if (!waitUntil([&] { return !server->transport->isConnected() && manager.connection(config.name); }))
                qFatal("The server didn't come back");
        }
    };
    // Warms up first, so that memory and descriptors that are set up once are already part of the
    // "before" figures.
    rounds(5);
    printHoldings("before");
    rounds(200);
    printHoldings("after 200 kills");
    rounds(200); // a cache only fills once, but a leak would continue
    printHoldings("after 400 kills");
    // Ends the last server while the manager and the event loop are still there.
    await(manager.shutdownAll());
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    // Three runs show how much the times vary. The argument is the folder of the Node packages.
    for (int run = 0; run < 3; ++run)
        await(compareCalls(QCoreApplication::arguments().value(1)));
    receiveFiftyMegabytes();
    killAndRestart();
}
