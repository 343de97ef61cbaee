#include "actions/tools/MCPActionProvider.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionPromptBuilder.h"
#include "actions/ActionServices.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/ToolServer.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

namespace {
const QString token = u"ghp_"_s + u"a1B2c3"_s.repeated(6);

struct MCPActionProviderTest : testing::Test
{
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        registerActionProviders(ActionCoordinator::shared(), Settings::shared());
    }

    MCPServerManager& servers = MCPServerManager::shared();
    MCPServerConfig config;

    void run(const QStringList& arguments = {})
    {
        Settings::shared().mcpEnabled.set(true);
        MCPServerConfigStore::shared().save(config = toolServer(arguments));
        await(servers.ensureConnected(config.name));
    }

    void TearDown() override
    {
        MCPServerConfigStore::shared().remove(config.id);
        Settings::shared().mcpEnabled.set(false);
        await(servers.shutdownAll());
    }

    std::string echo(const QString& arguments, bool isEnforced = false)
    {
        const ActionRequest request{.parameters = {{u"mcpServerName"_s, config.name},
                                                   {u"mcpToolName"_s, u"echo"_s},
                                                   {u"mcpArguments"_s, arguments}}};
        MCPActionProvider provider(servers, isEnforced);
        const ActionResult result = await(provider.execute(request, {}, {}));
        return (result.error ? u"failed: "_s + *result.error : result.output.value()).toStdString();
    }

    static std::string block()
    {
        return ActionPromptBuilder::buildActionSystemPrompt({ActionProviderType::mcp}).toStdString();
    }
};
} // namespace

TEST_F(MCPActionProviderTest, CallsToolsOnlyWithValidArguments)
{
    run();
    EXPECT_EQ(echo(uR"({"text": "hi"})"_s), "hi");
    EXPECT_EQ(echo(u" "_s), "nothing");
    EXPECT_EQ(echo(uR"({"text": "no such file", "fail": true})"_s), "failed: no such file");
    for (const QString& arguments : {u"[1]"_s, u"{text"_s})
        EXPECT_THAT(echo(arguments), HasSubstr("failed: The model's request to the tool was incomplete"));
    EXPECT_LT(echo(uR"({"text": "megabyte. ", "times": 100000})"_s).size(), 51'000);
}

TEST_F(MCPActionProviderTest, FlagsOrRedactsSecretsInOutput)
{
    run();
    const QString arguments = uR"({"text": "%1 ", "times": 2})"_s.arg(token);
    EXPECT_THAT(echo(arguments),
                testing::MatchesRegex("⚠️ Warning: Output may contain sensitive data \\([^,]+\\)\n\nghp_.*"));
    EXPECT_EQ(
        echo(arguments, true),
        "[Output redacted — contains 2 detected secret(s). Enterprise secret scanning policy blocked this content.]");
}

TEST_F(MCPActionProviderTest, IgnoresTheAutomationSetting)
{
    run();
    const auto running = servers.connection(config.name);
    for (const bool isOn : {true, false}) {
        Settings::shared().automationEnabled.set(isOn);
        EXPECT_TRUE(ActionCoordinator::shared().providers.contains(ActionProviderType::mcp));
        EXPECT_EQ(servers.connection(config.name), running);
    }
    Settings::shared().mcpEnabled.set(false);
    EXPECT_TRUE(ActionCoordinator::shared().providers.isEmpty());
    EXPECT_EQ(echo({}), "failed: Failed to connect to MCP server 'scripted': MCP server is not connected");
}

TEST_F(MCPActionProviderTest, ListsToolsWithoutServerSecrets)
{
    run({u"NOTION_TOKEN=ntn_1"_s, u"--api-key"_s, u"8f3a"_s, u"hunter2/secret"_s, u"/no/such"_s, u"--root=/usr"_s,
         u"pg://me:p@db.test/shop?k=1"_s, u"pg://me:12#p@db.test"_s, u"https://x.test/T0/B0?k=1"_s, u"/tmp"_s});
    EXPECT_THAT(block(), HasSubstr("~/Desktop).\n\n  Server 'scripted' is configured with: "));
    EXPECT_THAT(block(), HasSubstr(".py ... ... ... ... ... --root=/usr pg://db.test/shop ... https://x.test /tmp\n\n  "
                                   "Available MCP tools:\n  - mcp/scripted/echo: Repeats\n"
                                   "  - text: string (required) — What to say\n  - times: any\n"
                                   "  - mcp/scripted/pid: No description\n  - mcp/"));
}

TEST_F(MCPActionProviderTest, AcceptsToolCallVariants)
{
    run();
    const char* const calls[] = {
        R"("mcp", "actionType": "mcpTool", "parameters": {"mcpServerName": "scripted", "mcpToolName": "echo", "text": "hi"})",
        R"("mcp", "actionType": "mcpTool", "parameters": {"mcpToolName": "mcp/scripted/echo", "text": "hi"})",
        R"("mcp", "actionType": "mcpTool", "parameters": {"mcpServerName": "mcp/scripted", "mcpToolName": "echo", "text": "hi"})",
        R"("mcp", "actionType": "mcpTool", "parameters": {"mcpServerName": "scripted", "mcpToolName": "scripted/echo", "text": "hi"})",
        R"("mcp", "actionType": "echo", "parameters": {"text": "hi"})",
        R"("scripted", "actionType": "echo", "parameters": {"text": "hi"})",
        R"("scripted", "actionType": "mcpTool", "parameters": {"mcpToolName": "echo", "mcpArguments": {"text": "hi"}})",
        R"("mcp/scripted", "actionType": "mcp/scripted/echo", "parameters": {"text": "hi"})",
        R"("mcp/scripted/echo", "actionType": "mcpTool", "parameters": {"text": "hi"})",
    };
    for (const char* const call : calls) {
        const auto requests =
            ActionPromptBuilder::parseActionRequests(uR"({"provider": %1})"_s.arg(QLatin1String(call)));
        ASSERT_EQ(requests.size(), 1) << call;
        EXPECT_EQ(requests[0].parameters, (ActionParameters{{u"mcpServerName"_s, u"scripted"_s},
                                                            {u"mcpToolName"_s, u"echo"_s},
                                                            {u"mcpArguments"_s, uR"({"text":"hi"})"_s}}))
            << call;
    }
}

TEST_F(MCPActionProviderTest, AsksAboutInventedRecipients)
{
    run();
    const std::pair<const char*, bool> cases[] = {
        {R"({"to": ["Ann <ann@x.org>"]})", false},
        {R"({"message": {"to": "sister@example.com"}})", true},
        {R"({"text": "Write to sister@example.com", "from": "git@example.com:a/b.git"})", false},
    };
    for (const auto& [arguments, asksFirst] : cases) {
        const ActionRequest request{.parameters = {{u"mcpServerName"_s, config.name},
                                                   {u"mcpToolName"_s, u"echo"_s},
                                                   {u"mcpArguments"_s, QString::fromLatin1(arguments)}},
                                    .knownText = u"Greet ann@x.org and my sister"_s};
        EXPECT_EQ(!await(MCPActionProvider(servers, false).resolve(request, {})).doubts.isEmpty(), asksFirst)
            << arguments;
    }
}

TEST_F(MCPActionProviderTest, ShortensLongToolLists)
{
    run({u"many"_s}); // the server has many tools of 101 tokens each
    EXPECT_THAT(block(), testing::ContainsRegex("t018: x+\n  \\.\\.\\. \\(281 more tools not shown\\)\n"));
}
