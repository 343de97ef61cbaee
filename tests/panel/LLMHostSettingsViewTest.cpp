/*
 * Tests the page for pairing phones against the real controller and pairing handler, with a
 * scripted network, desktop and keyring. Before each test the companion is started on a reserved
 * port. The tests then read the pairing token from the dialog, hand it to the handler as a device
 * would, and watch how the page and the dialog react. Because the controller and the list of
 * devices are shared, state carries over from one test to the next.
 */
#include "panel/host/LLMHostSettingsView.h"

#include "base/Json.h"
#include "companion/MobileCompanionController.h"
#include "companion/pairing/CompanionPairingHandler.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ReservedPort.h"
#include "support/ScriptedAdvertiser.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedNetworkInterfaces.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

class LLMHostSettingsViewTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        store = install<SecretStore, ScriptedSecretStore>();
        install<Desktop, ScriptedDesktop>();
        install<ServiceAdvertiser, ScriptedAdvertiser>();
        auto* network = install<NetworkInterfaces, ScriptedNetworkInterfaces>();
        network->current = {{InterfaceAddress::Kind::local, u"wlan0"_s, u"192.168.1.20"_s}};
        network->withoutWakeOnLan = {u"wlan0"_s};
    }

    void SetUp() override
    {
        settings.mobileCompanionPort.set(port.number());
        // The port is set first, and the settings are applied and awaited, so a test starts with
        // the companion already on its own port.
        settings.mobileCompanionEnabled.set(true);
        await(MobileCompanionController::shared().applySettings());
    }

    // Lets the controller catch up with whatever the test changed. The view and the reserved port
    // still exist at this point, since members are destroyed after the teardown.
    void TearDown() override { await(MobileCompanionController::shared().applySettings()); }

    static bool eventuallyShows(const QWidget& window, const QString& text)
    {
        return waitUntil([&] { return shows(window, text); });
    }

    // Needs a view that is really shown, because isVisible() is false for the children of a hidden
    // window. It stops at the first match, so the loop doesn't go on to buttons that the click may
    // have removed.
    void click(const QString& text)
    {
        for (auto* button : view.findChildren<QAbstractButton*>()) {
            if (button->isVisible() && button->text() == text)
                return button->click();
        }
        ADD_FAILURE() << "no button " << text.toStdString();
    }

    /// Opens the pairing window, and reads the token from its details.
    QString shownToken()
    {
        view.show();
        click(u"Pair a New Device"_s);
        EXPECT_TRUE(eventuallyShows(*shownAlert(), u"Expires in"_s));
        press(u"Show details"_s);
        EXPECT_TRUE(shows(*shownAlert(), u"192.168.1.20"_s));
        for (const QLabel* label : shownAlert()->findChildren<QLabel*>()) {
            // QUuid is null for a text that isn't a UUID, so this picks the token out of the other
            // labels. Without a match the result is empty.
            if (!QUuid(label->text()).isNull())
                return label->text();
        }
        return {};
    }

    // Calls the handler directly, without the network, and returns its status: 200 for an accepted
    // token, 401 for one that isn't valid. Each call uses a new device ID, so it never looks like
    // the same phone pairing again.
    static int pair(const QString& token)
    {
        const QJsonObject members{{u"pairing_token"_s, token},
                                  {u"device_id"_s, QUuid::createUuid().toString(QUuid::WithoutBraces)},
                                  {u"device_name"_s, u"<b>Phone"_s},
                                  {u"public_key_base64"_s, QString::fromLatin1(QByteArray(32, 'k').toBase64())}};
        return await(CompanionPairingHandler::shared().handle({.body = Json::compact(members)})).status;
    }

    static inline ScriptedSecretStore* store = nullptr;
    Settings& settings = Settings::shared();
    ReservedPort port;
    LLMHostSettingsView view;
};

// This test must be the first, because the devices are only read from the keyring once.
TEST_F(LLMHostSettingsViewTest, ReportsALockedKeyring)
{
    store->isLocked = true;
    view.show();
    EXPECT_TRUE(eventuallyShows(view, u"can't read your paired devices"_s));
    // An unreadable list must not be presented as an empty one.
    EXPECT_FALSE(shows(view, u"No device"_s));
    store->unlock();
    EXPECT_TRUE(eventuallyShows(view, u"No device"_s));
}

TEST_F(LLMHostSettingsViewTest, ListsPairedDevicesUntilRevoked)
{
    // The paired devices also include editors. This one must not show up in the list of phones.
    await(CompanionPairedDevices::shared().upsert(
        {.id = QUuid::createUuid(), .name = u"Editor"_s, .platform = u"VSCode"_s}));
    ASSERT_EQ(pair(shownToken()), 200);
    EXPECT_TRUE(shows(*shownAlert(), u"<b>Phone paired ✓"_s));
    // The dialog closes by itself after a successful pairing.
    ASSERT_TRUE(waitUntil([] { return !shownAlert(); }));
    EXPECT_TRUE(eventuallyShows(view, u"<b>Phone"_s));
    EXPECT_FALSE(shows(view, u"Editor"_s));

    store->isLocked = true;
    click(u"Revoke"_s);
    // The first click is on the button in the list, this one confirms the question. The device
    // must vanish at once although the locked keyring can't record it, and the notice stays until
    // the unlocked keyring has saved the change.
    press(u"Revoke"_s);
    EXPECT_TRUE(eventuallyShows(view, u"isn't saved yet"_s));
    EXPECT_FALSE(shows(view, u"<b>Phone"_s));
    store->unlock();
    EXPECT_TRUE(waitUntil([&] { return !shows(view, u"isn't saved yet"_s); }));
}

TEST_F(LLMHostSettingsViewTest, ClosingOrTurningOffInvalidatesThePairingCode)
{
    const QString closed = shownToken();
    shownAlert()->close();
    EXPECT_EQ(pair(closed), 401);

    // The dialog stays open while the companion is turned off and on again. It then shows a
    // countdown once more, but the token read before must stay invalid.
    const QString switchedOff = shownToken();
    settings.mobileCompanionEnabled.set(false);
    EXPECT_TRUE(eventuallyShows(*shownAlert(), u"turned off"_s));
    settings.mobileCompanionEnabled.set(true);
    EXPECT_TRUE(eventuallyShows(*shownAlert(), u"Expires in"_s));
    EXPECT_EQ(pair(switchedOff), 401);
    press(u"Cancel"_s);
}

TEST_F(LLMHostSettingsViewTest, RejectsInvalidPortsAndReportsConflicts)
{
    view.show();
    // setText() doesn't emit returnPressed, so the signal is sent by hand. The text is read back
    // afterwards, because the view answers a rejected port by restoring the old one.
    const auto enter = [field = controlNamed<QLineEdit>(view, u"Port"_s)](const QString& text) {
        field->setText(text);
        Q_EMIT field->returnPressed();
        return field->text();
    };
    // 70000 is above the highest port, 65535, and "abc" isn't a number. For all five texts the
    // field must return to the port from the setup.
    for (const QString& text : {u"80"_s, u"70000"_s, u"abc"_s, u" 8080"_s, u""_s})
        EXPECT_EQ(enter(text).toInt(), port.number());

    QTcpServer other;
    // Keeps listening until the end of the test, so its port is certain to be taken when it's
    // entered below.
    ASSERT_TRUE(other.listen());
    enter(QString::number(other.serverPort()));
    EXPECT_TRUE(eventuallyShows(view, u"already in use"_s));
    click(u"Pair a New Device"_s);
    EXPECT_TRUE(eventuallyShows(*shownAlert(), u"Couldn't start the proxy: Port"_s));
    press(u"Cancel"_s);
    // Going back to the reserved port must clear the error without a restart of the page.
    enter(QString::number(port.number()));
    EXPECT_TRUE(waitUntil([&] { return !shows(view, u"isn't running"_s); }));
}

TEST_F(LLMHostSettingsViewTest, WarnsAboutSleepOnlyWhileEnabled)
{
    view.show();
    EXPECT_TRUE(shows(view, u"asleep"_s));
    settings.mobileCompanionEnabled.set(false);
    // Checked without waiting, so the warning has to go as soon as the setting changes.
    EXPECT_FALSE(shows(view, u"asleep"_s));
}
