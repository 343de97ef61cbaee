/*
 * Runs a scripted tool server as a child process and checks how calls to it end: with the matching
 * reply, or with the error text for a cancel, a timeout, an exit or a disconnect. The arguments
 * given to toolServer() pick a misbehaviour, connectTo() opens the connection, and call() or
 * outcomeOf() turns a call into text, so that results and errors can be compared alike.
 */
#include "base/Files.h"
#include "base/ProcessAlive.h"
#include "mcp/Calls.h"
#include "support/ToolServer.h"

#include <csignal>
#include <QDir>

using namespace Qt::StringLiterals;
using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

TEST(MCPStdioTransportTest, MatchesResponsesAndAnswersServerRequests)
{
    const Connection server = connectTo(toolServer());
    // This call is still open when echo is sent and answered, so replies have to be paired by
    // request and not by the order of sending.
    auto first = server->callTool(u"hold"_s, {});
    EXPECT_EQ(call(server, "echo"), "second");
    EXPECT_EQ(outcomeOf(std::move(first)), "first");
    EXPECT_THAT(call(server, "ask", {{u"method"_s, u"ping"_s}}), HasSubstr(R"("result":{})"));
    EXPECT_THAT(call(server, "ask", {{u"method"_s, u"roots/list"_s}}), HasSubstr(R"("code":-32601)"));

    std::stop_source stop;
    auto givenUp = server->callTool(u"hold"_s, {}, stop.get_token());
    stop.request_stop();
    EXPECT_EQ(outcomeOf(std::move(givenUp)), "MCP request was canceled");
    EXPECT_EQ(call(server, "echo"), "second");
    EXPECT_EQ(call(server, "echo"), "nothing") << "should discard the late response";

    auto waiting = server->callTool(u"hold"_s, {});
    await(server->disconnect());
    EXPECT_EQ(outcomeOf(std::move(waiting)), "MCP server is not connected");
}

TEST(MCPStdioTransportTest, FailsCallsWhenTheServerExits)
{
    for (const char* tool : {"exit", "close"}) {
        const Connection server = connectTo(toolServer());
        // The pid has to be fetched while the server still runs. QByteArray copies it, so it
        // outlives the temporary string.
        const QByteArray process = call(server, "pid").c_str();
        ASSERT_TRUE(isAlive(process));
        EXPECT_EQ(call(server, tool), "MCP server process terminated unexpectedly");
        EXPECT_EQ(call(server, "echo"), "MCP server is not connected");
        await(server->disconnect());
        EXPECT_FALSE(isAlive(process)) << tool;
    }
}

TEST(MCPStdioTransportTest, TimesOutWithoutAResponse)
{
    MCPServerConfig config = toolServer({u"silent"_s});
    config.timeoutSeconds = 1;
    const auto server = std::make_shared<MCPServerConnection>(config);
    EXPECT_EQ(outcomeOf(server->connect()), "MCP request timed out");
    await(server->disconnect());
}

TEST(MCPStdioTransportTest, BlockedServersDoNotDelayOthers)
{
    const Connection deaf = connectTo(toolServer({u"deaf"_s}));
    std::vector<Task<MCPToolCallResult>> waiting;
    for (int count = 0; count < 20; ++count) // more than fits in a pipe
        waiting.push_back(deaf->callTool(u"echo"_s, {{u"text"_s, QString(10'000, u'x')}}));

    const Connection other = connectTo(toolServer());
    // An ä takes two bytes in UTF-8, so 300,000 repetitions come back as 600,000 bytes, and this
    // has to work while the other server's input is full.
    EXPECT_EQ(call(other, "echo", {{u"text"_s, u"ä"_s}, {u"times"_s, 300'000}}).size(), 600'000u);
    await(other->disconnect());
    await(deaf->disconnect());
    // Either text is right, depending on whether the timeout or the disconnect reached the call
    // first.
    for (Task<MCPToolCallResult>& unanswered : waiting)
        EXPECT_THAT(outcomeOf(std::move(unanswered)), AnyOf("MCP server is not connected", "MCP request timed out"));
}

TEST(MCPStdioTransportTest, FailsImmediatelyWhenInputIsClosed)
{
    const Connection server = connectTo(toolServer({u"shut"_s}));
    EXPECT_EQ(call(server, "echo"), "MCP server process terminated unexpectedly");
    EXPECT_FALSE(server->transport->isConnected());
    await(server->disconnect());
}

TEST(MCPStdioTransportTest, StopsServersStartedByALauncher)
{
    for (const bool isLauncherKilled : {false, true}) {
        MCPServerConfig config = toolServer({u"stubborn"_s});
        // The word sh after the script becomes $0 and the former arguments become "$@". The
        // trailing exit keeps the shell from replacing itself with python3, so launcher and server
        // are two processes.
        config.args = QStringList{u"-c"_s, uR"(echo $$ > ~/launcher.pid; python3 "$@"; exit)"_s, u"sh"_s} + config.args;
        config.command = u"sh"_s;
        const Connection server = connectTo(config);
        const QByteArray grandchild = call(server, "pid").c_str();
        const QByteArray launcher = readFile(QDir::homePath() + u"/launcher.pid"_s).trimmed();
        ASSERT_NE(grandchild, launcher);

        // SIGKILL cannot be caught, so the launcher has no chance to stop its child, and nothing
        // calls disconnect() on this path.
        if (isLauncherKilled)
            kill(launcher.toInt(), SIGKILL);
        else
            await(server->disconnect());
        EXPECT_TRUE(waitUntil([&] { return !isAlive(grandchild) && !server->transport->isConnected(); }));
    }
}

TEST(MCPStdioTransportTest, FindsCommandsInTheServersPath)
{
    // Compared as text, v9.0.0 would sort after v18.0.0. Its launcher exits without starting a
    // server, so connecting succeeds only through the one of v18.0.0.
    for (const QString& version : {u"v9.0.0"_s, u"v18.0.0"_s}) {
        const QString tool = u"%1/.nvm/versions/node/%2/bin/launcher"_s.arg(QDir::homePath(), version);
        writeFile(tool, version == u"v9.0.0"_s ? "#!/bin/sh\n" : "#!/bin/sh\nexec python3 \"$@\"\n");
        QFile::setPermissions(tool, QFile::ReadOwner | QFile::ExeOwner);
    }
    qunsetenv("NVM_DIR");
    MCPServerConfig config = toolServer();
    config.command = u"launcher"_s;
    await(connectTo(config)->disconnect());

    config.command = u"run"_s; // in the working directory
    // The first entry is relative, and the expected error shows that it must not lead to a program
    // in the working directory.
    config.env = {{u"PATH"_s, u".:/nowhere"_s}};
    EXPECT_EQ(outcomeOf(std::make_shared<MCPServerConnection>(config)->connect()),
              "MCP transport error: Failed to launch MCP server: run: command not found");
}

TEST(MCPStdioTransportTest, LimitsLoggedServerOutput)
{
    const RecordedLog log;
    const Connection server = connectTo(toolServer({u"noisy"_s}));
    EXPECT_LT(log.text.size(), 50'000u);
    await(server->disconnect());
}

TEST(MCPStdioTransportTest, DoesNotLogToolCallContents)
{
    const RecordedLog log;
    const Connection server = connectTo(toolServer());
    EXPECT_EQ(call(server, "echo", {{u"text"_s, u"private"_s}}), "private");
    // The size line proves that the exchange was logged, so the last check cannot pass merely
    // because nothing was recorded.
    EXPECT_TRUE(log.gets(" bytes\n"));
    await(server->disconnect());
    EXPECT_THAT(log.text, Not(HasSubstr("private")));
}
