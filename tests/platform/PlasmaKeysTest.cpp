/*
 * Pastes through PortalKeys on a simulated Plasma desktop and counts the sessions and questions
 * that reach the portal. The environment is prepared before PortalKeys::shared() is first used,
 * and the test owns the bus name of Plasma's portal so that it can make it disappear.
 */
#include "platform/linux/wayland/PortalKeys.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

// Plasma shows a notification for each session that a program opens.
TEST(PlasmaKeysTest, ReusesOneSessionForAllPastes)
{
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    qputenv("XDG_CURRENT_DESKTOP", "KDE");
    QGuiApplication::setDesktopFileName(u"com.example.Quorin"_s);
    const SessionBus session;
    const QString side = u"org.freedesktop.impl.portal.desktop.kde"_s;
    QDBusConnection desktop = QDBusConnection::sessionBus();
    ASSERT_TRUE(desktop.registerService(side));
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    PortalKeys& keys = PortalKeys::shared();
    constexpr quint32 insert = 110;

    ASSERT_TRUE(await(keys.ask()));
    keys.prepare();
    EXPECT_TRUE(await(keys.pressAndRelease({insert})));
    EXPECT_TRUE(await(keys.pressAndRelease({insert})));
    // Two pastes of one key make two presses and two releases.
    EXPECT_EQ(std::exchange(portals.keys, {}).size(), 4);
    EXPECT_EQ(portals.sessions, 1);

    desktop.unregisterService(side); // as if Plasma's portal had crashed. The bus starts it again
    // The loss of the name may be noticed late, so pasting is repeated until a second session was
    // opened. Every attempt has to succeed, also those in between.
    EXPECT_TRUE(waitUntil([&] {
        EXPECT_TRUE(await(keys.pressAndRelease({insert})));
        return portals.sessions == 2;
    }));
    EXPECT_EQ(portals.questions, 1);
}
