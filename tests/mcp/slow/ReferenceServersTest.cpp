/*
 * Checks the MCP client against reference servers run under Node, both over the pipes of a child
 * process and over HTTP. overStdio() starts the server as part of connecting, whereas overHttp()
 * first launches one through serve() and then connects to its URL. The HTTP port is fixed, so the
 * fixture holds a single server process and ends the previous one before it launches the next.
 */
#include "base/Files.h"
#include "mcp/Calls.h"
#include "support/NpmPackages.h"
#include "support/ServerProcess.h"

#include <QDir>
#include <QJsonArray>
#include <QTcpSocket>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

namespace {
struct ReferenceServersTest : testing::Test
{
    const QString modules = NpmPackages(u"tests/mcp/slow/servers"_s).modules();
    ServerProcess process;

    QString script(const QString& name) const
    {
        return u"%1/@modelcontextprotocol/server-%2/dist/index.js"_s.arg(modules, name);
    }

    static Connection overStdio(const QStringList& arguments)
    {
        return connectTo({.command = u"node"_s,
                          .args = arguments,
                          .env = {{u"MEMORY_FILE_PATH"_s, QDir::home().filePath(u"memory"_s)}}});
    }

    void serve(const QStringList& arguments)
    {
        process.end();
        process.launch(u"env"_s,
                       QStringList{u"PORT=3901"_s, u"node"_s, u"--experimental-global-webcrypto"_s} + arguments);
        // A launched process does not listen yet, and a client that connects too early would be
        // refused, so this polls until the port accepts a connection.
        EXPECT_TRUE(waitUntil([] {
            QTcpSocket socket;
            socket.connectToHost(QHostAddress::LocalHost, 3901);
            return socket.waitForConnected();
        }));
    }

    Connection overHttp(const QStringList& arguments)
    {
        serve(arguments);
        return connectTo({.transportType = MCPTransportType::http, .url = u"http://127.0.0.1:3901/mcp"_s});
    }
};
} // namespace

TEST_F(ReferenceServersTest, WorksOverBothTransports)
{
    const QStringList served{script(u"everything"_s), u"streamableHttp"_s};
    const Connection remote = overHttp(served);
    for (const Connection& server : {overStdio({script(u"everything"_s)}), remote}) {
        EXPECT_EQ(call(server, "echo", {{u"message"_s, u"grüß\ndich"_s}}), "Echo: grüß\ndich");
        // The required message is left out. The tool reports this inside a normal result, so the
        // call itself must not fail.
        EXPECT_TRUE(await(server->callTool(u"echo"_s, {})).isError);
        EXPECT_THAT(await(server->callTool(u"get-tiny-image"_s, {})).content,
                    testing::Contains(testing::Field(&MCPContentBlock::mimeType, u"image/png"_s)));
        // The remote connection stays open because the restart below needs it.
        if (server != remote)
            await(server->disconnect());
    }

    // The new process knows nothing of the session that remote opened with the old one. Two calls
    // overlap here, and both have to recover from that and still get their own answers.
    serve(served);
    auto other = remote->callTool(u"echo"_s, {{u"message"_s, u"one"_s}});
    EXPECT_EQ(call(remote, "echo", {{u"message"_s, u"two"_s}}), "Echo: two");
    EXPECT_EQ(outcomeOf(std::move(other)), "Echo: one");
}

TEST_F(ReferenceServersTest, AnswersRequestsFromServers)
{
    const QStringList arguments{u"tests/mcp/slow/asking-server.mjs"_s, modules};
    for (const Connection& server : {overStdio(arguments), overHttp(arguments)}) {
        // Four requests of the server are answered, and the last gets -32601, the JSON-RPC code
        // for an unknown method.
        EXPECT_EQ(call(server, "ask"), "pong,pong,pong,pong,-32601");
        await(server->disconnect());
    }
}

TEST_F(ReferenceServersTest, WorksWithOtherReferenceServers)
{
    const QString note = QDir::home().filePath(u"note.txt"_s);
    writeFile(note, "milk");
    const QJsonObject ann{{u"name"_s, u"Ann"_s}, {u"entityType"_s, u"person"_s}, {u"observations"_s, QJsonArray()}};
    const QJsonObject thought{
        {u"thought"_s, u"hm"_s}, {u"nextThoughtNeeded"_s, false}, {u"thoughtNumber"_s, 1}, {u"totalThoughts"_s, 1}};
    const std::tuple<QString, const char*, QJsonObject, const char*> cases[] = {
        {u"filesystem"_s, "read_text_file", {{u"path"_s, note}}, "milk"},
        {u"memory"_s, "create_entities", {{u"entities"_s, QJsonArray{ann}}}, "Ann"},
        {u"sequential-thinking"_s, "sequentialthinking", thought, "thoughtHistoryLength"},
    };
    for (const auto& [name, tool, arguments, text] : cases) {
        // The home directory is what the filesystem server is allowed to read, and note.txt lies
        // in it. The other servers are passed the same argument.
        const Connection server = overStdio({script(name), QDir::homePath()});
        EXPECT_THAT(call(server, tool, arguments), HasSubstr(text));
        await(server->disconnect());
    }
}
