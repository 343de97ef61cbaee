/*
 * Takes the pictures of the settings pages. Each case prepares what its page shows, starts the
 * program, opens the page, and waits for a text that tells that the page is complete. Stored
 * servers, devices, and settings have to be written before the program starts.
 */
#include "base/Ed25519.h"
#include "companion/devices/CompanionPairedDevices.h"
#include "e2e/pictures/Pictures.h"
#include "mcp/MCPServerConfigStore.h"
#include "support/ScriptedOllama.h"

namespace {
/// An MCP server that says just enough to be connected. Its argument is the number of its tools.
const QString toolServer = uR"(import json, sys
for line in sys.stdin:
    request = json.loads(line)
    result = {"protocolVersion": "2025-11-25", "tools": [{"name": f"tool{n}"} for n in range(int(sys.argv[1]))]}
    if "id" in request:
        print(json.dumps({"jsonrpc": "2.0", "id": request["id"], "result": result}), flush=True)
)"_s;
} // namespace

TEST_F(Pictures, Models)
{
    start();
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
    ASSERT_TRUE(user.sees(u"Running"_s));
    Picture().add(u"Quorin"_s).save(u"models"_s);
}

TEST_F(Pictures, QuickActions)
{
    start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.sees(u"Ask AI"_s));
    Picture().add(u"Quorin"_s).save(u"quick-actions"_s);
}

TEST_F(Pictures, Knowledge)
{
    // This case brings its own Ollama. `start` would set the fixture's `model` instead, so the
    // settings and the start are written out below.
    const ScriptedOllama ollama;
    writeFile(quorin.home() + u"/Documents/Contracts/lease.txt"_s, "The lease ends in June.");
    writeFile(quorin.home() + u"/Documents/Contracts/insurance.txt"_s, "The insurance covers water damage.");
    writeFile(quorin.home() + u"/Notes/garden.md"_s, "Our roses bloom in June.");
    quorin.useOllama(ollama.server.url(), {{u"ragEnabled"_s, true}});
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"Knowledge"_s));
    for (const QString& folder : {u"Documents/Contracts"_s, u"Notes"_s}) {
        ASSERT_TRUE(user.click(u"Add"_s));
        ASSERT_TRUE(becomesActive(u"Select files or folders"_s));
        // The path is relative, so the dialog has to begin in the program's home folder, where the
        // files were written. The \r confirms the dialog.
        type(folder + u'\r');
        // The page is expected to show just the last part: "Contracts" for "Documents/Contracts",
        // and "Notes" as it is. Waiting for it also keeps the next click from coming too early.
        ASSERT_TRUE(user.sees(folder.section(u'/', -1)));
    }
    // The sources are the two folders. Their three files are so short that each is a single chunk.
    // The text appears only when all of them are indexed.
    ASSERT_TRUE(user.sees(u"2 sources, 3 chunks indexed"_s));
    Picture().add(u"Quorin"_s).save(u"knowledge"_s);
}

TEST_F(Pictures, ToolServers)
{
    // With `-c`, Python puts the arguments after the script into `sys.argv` from index 1 on, so
    // that's where the script finds `tools`.
    const auto server = [](const QString& name, const QString& tools) {
        return MCPServerConfig{.name = name, .command = u"python3"_s, .args = {u"-c"_s, toolServer, tools}};
    };
    store<MCPServerConfigStore>(QList{server(u"github"_s, u"26"_s), server(u"notes"_s, u"4"_s)});
    start({{u"mcpEnabled"_s, true}});
    ASSERT_TRUE(user.openSettings(u"MCP Servers"_s));
    // The numbers come from the servers' own answers, so seeing both means that both are
    // connected.
    ASSERT_TRUE(user.sees(u"26 tools"_s));
    ASSERT_TRUE(user.sees(u"4 tools"_s));
    Picture().add(u"Quorin"_s).save(u"mcp-servers"_s);
}

TEST_F(Pictures, LLMHost)
{
    // The device is first saved to this store in memory. `keep` then copies the secrets to the
    // file in the program's data folder, which has to happen before the program starts.
    ScriptedSecretStore keys;
    KeychainManager keychain(keys);
    const QByteArray key = Ed25519::publicKey(Ed25519::newPrivateKey()).toBase64();
    // Relative to now, the device was paired nine days ago and last seen 600 seconds, or ten
    // minutes, ago.
    const QDateTime now = QDateTime::currentDateTimeUtc();
    ASSERT_TRUE(await(CompanionPairedDevices(keychain).upsert({.id = QUuid::createUuid(),
                                                               .name = u"Anna's laptop"_s,
                                                               .platform = u"linux"_s,
                                                               .publicKeyBase64 = QString::fromLatin1(key),
                                                               .pairedAt = now.addDays(-9),
                                                               .lastSeenAt = now.addSecs(-600)})));
    keep(keys);
    // The page shows the computer's address. In its own network, that's a common one that doesn't reveal anything.
    quorin.launchThrough({u"unshare"_s, u"--net"_s, u"--map-root-user"_s, u"sh"_s, u"-c"_s,
                          u"ip link add wlan0 type veth peer router; ip address add 192.168.1.20/24 dev wlan0; "
                          "ip link set router up; ip link set wlan0 up; exec \"$@\""_s,
                          u"sh"_s});
    // `start` would wait for a request to `model`, but nothing outside the new network can be
    // reached from in there. So this only turns on the page's feature and starts the program
    // directly.
    quorin.writeSettings({{u"mobileCompanionEnabled"_s, true}});
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"LLM Host"_s));
    ASSERT_TRUE(user.sees(u"Anna's laptop"_s));
    Picture().add(u"Quorin"_s).save(u"llm-host"_s);
}
