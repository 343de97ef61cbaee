#include "base/Files.h"
#include "platform/linux/wayland/WaylandKeyPermission.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

using Step = KeyPermission::Step;

TEST(KeyPermissionTest, TellsWhatIsMissingAndWhatNoPermissionHelps)
{
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());

    WaylandKeyPermission gnome(Session::gnome);
    EXPECT_EQ(gnome.missing(), (QList{Step::shortcuts, Step::pressing, Step::windows}));
    EXPECT_TRUE(await(gnome.take(Step::shortcuts)));
    EXPECT_TRUE(await(gnome.take(Step::pressing)));
    EXPECT_EQ(gnome.missing(), QList{Step::windows});
    EXPECT_EQ(gnome.obstacle(), QString());

    portals.gnomeVersion = u"43.9"_s;
    const WaylandKeyPermission oldGnome(Session::gnome);
    EXPECT_TRUE(waitUntil([&] { return oldGnome.obstacle().contains(u"GNOME on Xorg"_s); }));
    EXPECT_TRUE(oldGnome.missing().isEmpty()) << "none of it would help";

    const WaylandKeyPermission plasma(Session::plasma);
    EXPECT_EQ(plasma.obstacle(), QString());
    const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/kwinrc"_L1;
    writeFile(settings, "[Windows]\nBorderlessMaximizedWindows=true\n\n[Xwayland]\nXwaylandEavesdrops=None\n");
    EXPECT_TRUE(plasma.obstacle().contains(u"Legacy X11 App Support"_s));
    qputenv("KDE_SESSION_VERSION", "5");
    EXPECT_TRUE(plasma.obstacle().contains(u"Plasma (X11)"_s));
    EXPECT_FALSE(WaylandKeyPermission(Session::otherWayland).obstacle().isEmpty());
}
