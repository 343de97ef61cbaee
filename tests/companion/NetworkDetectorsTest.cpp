/*
 * Checks how the computer's local, Tailscale and public addresses are found. Scripted interfaces
 * replace the real ones, a shell script poses as the tailscale tool, and a local HTTP server poses
 * as the public IP services.
 */
#include "base/Files.h"
#include "companion/network/LANIPDetector.h"
#include "companion/network/PublicIPDetector.h"
#include "companion/network/TailscaleDetector.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedNetworkInterfaces.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using enum InterfaceAddress::Kind;

class NetworkDetectorsTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { network = install<NetworkInterfaces, ScriptedNetworkInterfaces>(); }

    static inline ScriptedNetworkInterfaces* network = nullptr;
};

TEST_F(NetworkDetectorsTest, PrefersHomeNetworkAddresses)
{
    const std::pair<QString, QString> cases[] = {
        {u"10.0.0.5 192.168.1.20 192.168.1.21"_s, u"192.168.1.20"_s},
        {u"203.0.113.9 172.217.1.1"_s, u"172.217.1.1"_s},
        {u"169.254.3.4 100.128.0.1"_s, u"100.128.0.1"_s},
        {u"100.64.0.1 169.254.3.4"_s, u"169.254.3.4"_s},
        {u"127.0.0.2 100.127.255.255"_s, {}},
    };
    for (const auto& [addresses, preferred] : cases) {
        // Would be preferred by its number, but its kind rules it out.
        network->current = {{tailscale, u"tailscale0"_s, u"192.168.9.9"_s}};
        for (const QString& ip : addresses.split(u' '))
            network->current.append({local, u"eth0"_s, ip});
        EXPECT_EQ(LANIPDetector::detect().value_or(InterfaceAddress()).ip, preferred);
    }
}

TEST_F(NetworkDetectorsTest, DetectsTailscaleWithoutItsTool)
{
    const QTemporaryDir folder;
    const QScopeGuard restore([path = qgetenv("PATH")] { qputenv("PATH", path); });
    // Hides a tool that is really installed; the scripts below are found through this folder
    // alone.
    qputenv("PATH", folder.path().toUtf8());
    network->current = {{local, u"eth0"_s, u"100.64.0.1"_s}, {tailscale, u"tailscale0"_s, u"100.64.0.2"_s}};
    EXPECT_EQ(await(TailscaleDetector::detect()), (TailscaleStatus{false, u"100.64.0.2"_s}));

    // The first line counts, without its spaces. Output of a failing tool is ignored and a hanging
    // one abandoned, both in favor of the interface's address. The path of sleep is complete
    // because PATH no longer leads to it.
    const std::pair<QByteArray, QString> cases[] = {{"echo ' 100.70.0.1'; echo 100.70.0.2", u"100.70.0.1"_s},
                                                    {"echo stopped; exit 1", u"100.64.0.2"_s},
                                                    {"exec /bin/sleep 600", u"100.64.0.2"_s}};
    for (const auto& [script, ip] : cases) {
        const QString tool = folder.filePath(u"tailscale"_s);
        writeFile(tool, "#!/bin/sh\n" + script + '\n');
        QFile::setPermissions(tool, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        EXPECT_EQ(await(TailscaleDetector::detect()), (TailscaleStatus{true, ip})) << script.toStdString();
    }
}

TEST_F(NetworkDetectorsTest, TriesTheNextPublicIPService)
{
    HttpServer server;
    server.answer("/ip", "203.0.113.7\n");
    // A valid address does not count if the status is an error.
    server.answer("/", "198.51.100.1", 503);
    const QByteArray wrong[] = {"2001:db8::1", "256.1.1.1", "1.2.3", "1..2.3.4"};
    for (const QByteArray& answer : wrong)
        server.answer("/", answer);
    // Five rounds: one for the 503 and one for each of the four malformed answers.
    for (size_t i = 0; i <= std::size(wrong); ++i)
        EXPECT_EQ(await(PublicIPDetector::fetch({server.url(), server.url() + u"/ip"_s})), u"203.0.113.7"_s) << i;
    // The first service is unreachable and the second still gives a malformed answer, so no
    // address is left to return.
    EXPECT_THROW(await(PublicIPDetector::fetch({u"http://127.0.0.1:1"_s, server.url()})),
                 PublicIPDetector::DetectError);
}
