/*
 * Operates the companion server through the settings and checks where it listens, what it
 * advertises and which address a pairing session offers. Changed settings take effect later, so
 * the tests either await applySettings() or wait for the expected state. While the companion is
 * disabled the server still runs, but on the loopback address and in the mode extensionOnly;
 * enabling it leads to full, and a port that cannot be used to off.
 */
#include "companion/MobileCompanionController.h"

#include "base/Error.h"
#include "companion/CompanionBonjour.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ReservedPort.h"
#include "support/ScriptedAdvertiser.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedNetworkInterfaces.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum CompanionServerMode;

class MobileCompanionControllerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<Desktop, ScriptedDesktop>();
        network = install<ServiceAdvertiser, ScriptedAdvertiser>();
    }

    void SetUp() override
    {
        settings.mobileCompanionPort.set(port.number());
        settings.mobileCompanionEnabled.set(false);
        await(controller.applySettings());
        // Connected after the first applySettings(), so changes does not count the initial start.
        QObject::connect(&server, &CompanionServer::stateChanged, [this] { ++changes; });
    }

    void TearDown() override
    {
        await(controller.shutDown());
        EXPECT_FALSE(server.isRunning());
    }

    static inline ScriptedAdvertiser* network = nullptr;
    Settings& settings = Settings::shared();
    ReservedPort port;
    int changes = 0;
    MobileCompanionController controller{100ms};
    // Refers into controller and therefore has to be declared after it.
    const CompanionServer& server = controller.server();
};

TEST_F(MobileCompanionControllerTest, UsesTheNetworkOnlyWhileEnabled)
{
    EXPECT_EQ(server.serverAddress(), QHostAddress::LocalHost);
    settings.mobileCompanionMode.set(u"tailscale"_s);
    // While the companion is disabled, its mode must not restart the server.
    EXPECT_EQ(changes, 0);

    // The event loop does not run between these changes, so five switches have to end in a single
    // transition, counted below as two state changes.
    for (const bool isOn : {true, false, true, false, true})
        settings.mobileCompanionEnabled.set(isOn);
    ASSERT_TRUE(waitUntil([&] { return controller.mode() == full; }));
    EXPECT_EQ(changes, 2);
    EXPECT_FALSE(server.serverAddress().isLoopback());
    EXPECT_EQ(network->advertised,
              (NetworkService{u"Test computer"_s,
                              u"_quorin._tcp"_s,
                              port.number(),
                              {"version=0.0", "device_name=Test computer", "tailscale_available=true"}}));
    // Reading the advertised records back has to yield the same values.
    EXPECT_EQ(CompanionBonjour::config(*network->advertised),
              (CompanionBonjour::Config{u"Test computer"_s, u"0.0"_s, true}));

    settings.mobileCompanionEnabled.set(false);
    ASSERT_TRUE(waitUntil([&] { return controller.mode() == extensionOnly; }));
    EXPECT_EQ(server.serverAddress(), QHostAddress::LocalHost);
    EXPECT_FALSE(network->advertised);
}

TEST_F(MobileCompanionControllerTest, WaitsForAnAvailablePort)
{
    QTcpServer other;
    ASSERT_TRUE(other.listen());
    settings.mobileCompanionEnabled.set(true);
    // Tries an occupied port, zero and a number that is too large. Cut to 16 bits, 65536 + port
    // would be the free port itself, so it has to be refused before any such conversion.
    for (const int bad : {int(other.serverPort()), 0, 65536 + port.number()}) {
        settings.mobileCompanionPort.set(bad);
        await(controller.applySettings());
        EXPECT_FALSE(server.isRunning()) << bad;
        EXPECT_EQ(controller.mode(), off);
        EXPECT_FALSE(network->advertised);
    }
    settings.mobileCompanionPort.set(other.serverPort());
    ASSERT_TRUE(waitUntil([&] { return controller.serverError().contains(QString::number(other.serverPort())); }));
    // Nothing else is called after the port becomes free, so the controller has to try again by
    // itself.
    other.close();
    EXPECT_TRUE(waitUntil([&] { return server.isRunning(); }));
}

TEST_F(MobileCompanionControllerTest, SelectsTheBestPairingAddress)
{
    // Restores the variable however the test ends, as it belongs to the whole process.
    const QScopeGuard restore([path = qgetenv("PATH")] { qputenv("PATH", path); });
    qputenv("PATH", "/nonexistent"); // Tailscale may be installed on this computer
    auto* interfaces = install<NetworkInterfaces, ScriptedNetworkInterfaces>();
    // Begins a new session each time, so the address is chosen from the interfaces and the mode of
    // that moment.
    const auto host = [&] { return await(controller.beginPairingSession()).host; };
    settings.mobileCompanionMode.set(u"tailscale"_s);
    settings.mobileCompanionEnabled.set(true);
    EXPECT_THROW(host(), Error);
    // Tailscale is wanted but has no address yet, so the local one is used.
    interfaces->current.append({InterfaceAddress::Kind::local, u"eth0"_s, u"10.0.0.5"_s});
    EXPECT_EQ(host(), u"10.0.0.5"_s);
    interfaces->current.append({InterfaceAddress::Kind::tailscale, u"tailscale0"_s, u"100.64.0.2"_s});
    EXPECT_EQ(host(), u"100.64.0.2"_s);
    // An unknown mode leads to the local address even though a Tailscale address exists.
    settings.mobileCompanionMode.set(u"unheard of"_s);
    EXPECT_EQ(host(), u"10.0.0.5"_s);
}
