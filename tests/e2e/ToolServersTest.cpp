/*
 * Operates the program's windows with mouse and keyboard to add, use, edit and delete tool
 * servers, and checks that their processes end when they should. `User` finds controls by name,
 * but xdotool types into whichever window has the keyboard, so the tests wait for the right window
 * before they type text. The tool server is a Python script; started with `stubborn`, it can be
 * followed through the process ID in stubborn.pid.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "base/ProcessAlive.h"
#include "e2e/User.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ToolServer.h"

#include <csignal>

using namespace Qt::StringLiterals;

namespace {
// Compares only the start of the title, so a window may add something after it.
bool comesToFront(const QString& title)
{
    return waitUntil(
        [&] { return output(u"xdotool"_s, {u"getactivewindow"_s, u"getwindowname"_s}).startsWith(title); });
}
} // namespace

TEST(ToolServersTest, AddsAServerAndRunsItsTool)
{
    // The model's answer to every question. It asks for the tool `echo` with "la" three times, so
    // the "lalala" at the end of the test can only come from a tool that really ran.
    const QString proposal = uR"(```action {"provider": "mcp", "actionType": "mcpTool", "parameters":
        {"mcpServerName": "parrot", "mcpToolName": "echo", "mcpArguments": {"text": "la", "times": 3}}} ```)"_s;
    HttpServer model;
    model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
    model.answer("/api/generate", Json::compact(QJsonObject{{u"response"_s, proposal}, {u"done"_s, true}}));
    Program quorin;
    // Has to exist before the start, because its constructor adds the variables to the program's
    // environment that make the windows readable.
    User user{quorin};
    quorin.useOllama(model.url());
    quorin.start();

    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    ASSERT_TRUE(user.sees(u"No MCP servers configured yet."_s));
    ASSERT_TRUE(user.click(u"Enabled"_s));
    ASSERT_TRUE(user.click(u"Add Server"_s));
    ASSERT_TRUE(comesToFront(u"Add MCP Server"_s));
    // The first Enter comes before any input, and the dialog has to survive it to receive the
    // rest. Two tabs lead from the name to the command, one more to the arguments, and the last
    // Enter confirms.
    output(u"xdotool"_s, {u"type"_s, u"\rparrot\t\tpython3\t%1 stubborn\r"_s.arg(toolServer().args.first())});
    ASSERT_TRUE(user.sees(u"6 tools"_s));
    ASSERT_TRUE(user.click(u"Done"_s));
    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    ASSERT_TRUE(user.sees(u"6 tools"_s));

    ASSERT_TRUE(user.click(u"Manage Policies"_s));
    ASSERT_TRUE(comesToFront(u"Policy Manager"_s));
    ASSERT_TRUE(user.click(u"Templates"_s));
    output(u"xdotool"_s, u"key Down Return"_s.split(u' '));
    ASSERT_TRUE(user.sees(u"— MCP Server"_s));

    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"Ask AI"_s));
    ASSERT_TRUE(comesToFront(u"Quorin Chat"_s));
    output(u"xdotool"_s, {u"type"_s, u"sing\r"_s});
    ASSERT_TRUE(user.sees(u"Arguments:"_s));
    // The question to the model has to mention the tool, or a real model couldn't propose it.
    EXPECT_TRUE(
        std::ranges::any_of(model.requests(), [](const auto& sent) { return sent.body.contains("mcp/parrot/echo"); }));
    ASSERT_TRUE(user.click(u"Approve"_s));
    ASSERT_TRUE(user.sees(u"lalala"_s));

    // Checked while the program is still running, so that the end of the server can be put down to
    // the program's exit.
    const QByteArray server = readFile(quorin.home() + u"/stubborn.pid"_s);
    ASSERT_TRUE(isAlive(server));
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    // The server may outlive the program for a moment, so this waits.
    EXPECT_TRUE(waitUntil([&] { return !isAlive(server); }));
}

TEST(ToolServersTest, ManagesEnterpriseAndPersonalServers)
{
    Program quorin;
    User user{quorin};
    const QString folder = quorin.home() + u"/.local/share/Quorin/"_s;
    const QString script = toolServer().args.first();
    quorin.writeSettings({{u"mcpEnabled"_s, true}});
    // `%1` becomes the path of the script. The argument `many` makes it offer 300 tools, which
    // tells this server apart from the personal one with 6.
    writeFile(folder + u"enterprise-config.plist"_s, uR"(<plist><dict><key>mcpServers</key><array><dict>
        <key>id</key><string>0F8FAD5B-D9CB-469F-A165-70867728950E</string>
        <key>name</key><string>wiki</string>
        <key>transportType</key><string>stdio</string>
        <key>command</key><string>python3</string>
        <key>args</key><array><string>%1</string><string>many</string></array>
        </dict></array></dict></plist>)"_s.arg(script)
                                                         .toUtf8());
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    ASSERT_TRUE(user.sees(u"300 tools"_s));
    EXPECT_TRUE(user.sees(u"Enterprise"_s));

    ASSERT_TRUE(user.click(u"Add Server"_s));
    ASSERT_TRUE(comesToFront(u"Add MCP Server"_s));
    // The command doesn't exist, but the server has to be kept in the list, so that it can be
    // corrected below.
    output(u"xdotool"_s, {u"type"_s, u"parrot\t\tnowhere\t%1 stubborn\r"_s.arg(script)});
    ASSERT_TRUE(user.sees(u"nowhere: command not found"_s));
    ASSERT_TRUE(user.click(u"Done"_s));
    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    ASSERT_TRUE(user.sees(u"Not connected"_s));

    ASSERT_TRUE(user.click(u"parrot"_s, Qt::RightButton));
    output(u"xdotool"_s, u"key Down Return"_s.split(u' '));
    ASSERT_TRUE(comesToFront(u"Edit MCP Server"_s));
    // Tabbing into a text field selects its content, so "python3" replaces "nowhere". The
    // arguments stay as they were.
    output(u"xdotool"_s, {u"type"_s, u"\t\tpython3\r"_s});
    ASSERT_TRUE(user.sees(u"6 tools"_s));
    ASSERT_TRUE(user.click(u"Done"_s));
    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    ASSERT_TRUE(user.sees(u"6 tools"_s));

    // Can't be read any earlier, because the script didn't run until the command was corrected.
    const QByteArray server = readFile(quorin.home() + u"/stubborn.pid"_s);
    ASSERT_TRUE(user.click(u"parrot"_s, Qt::RightButton));
    output(u"xdotool"_s, u"key Down Down Return"_s.split(u' '));
    ASSERT_TRUE(user.sees(u"Quorin won't be able to use its tools, and you'll lose what you entered for it."_s));
    EXPECT_TRUE(isAlive(server));
    ASSERT_TRUE(user.click(u"Delete"_s));
    // Unlike in the first test, the program keeps running here, so deleting alone has to end the
    // process.
    EXPECT_TRUE(waitUntil([&] { return !isAlive(server); }));
}
