/*
 * Follows WaylandKeyPermission through the states a desktop can be in: too old, nothing allowed
 * yet, everything allowed, an extension with a problem, and one that was turned off. A script in
 * place of `gsettings` and portals served by the test supply the state. The steps build on each
 * other, since permissions taken from one object must be found by the objects created after it.
 */
#include "base/Files.h"
#include "platform/linux/wayland/WaylandKeyPermission.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QStandardPaths>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

using Step = KeyPermission::Step;

TEST(KeyPermissionTest, ReportsMissingPermissionsAndObstacles)
{
    const QTemporaryDir settings;
    const QString lists = settings.filePath(u"%1-extensions"_s);
    // The script keeps each setting in a file named after its key, next to itself. `get` prints
    // the file named by the third argument, and other commands write the fourth argument to it.
    writeFile(settings.filePath(u"gsettings"_s),
              "#!/bin/sh\ncd \"${0%/*}\"\n[ $1 = get ] && exec cat $3\necho \"$4\" >$3",
              ownerOnly | QFileDevice::ExeOwner);
    writeFile(lists.arg(u"enabled"), "@as []");
    writeFile(lists.arg(u"disabled"), "['other@place']");
    // The folder comes first, so that the script is found before an installed `gsettings`.
    qputenv("PATH", settings.path().toUtf8() + ":" + qgetenv("PATH"));
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());

    // The version must be in place before the object is created. The usual one is kept, to be
    // restored for the rest of the test.
    const QString version = std::exchange(portals.gnomeVersion, u"43.9"_s);
    const WaylandKeyPermission oldGnome(Session::gnome);
    EXPECT_TRUE(waitUntil([&] { return oldGnome.obstacle().contains(u"GNOME on Xorg"_s); }));
    EXPECT_TRUE(oldGnome.missingSteps().isEmpty()) << "nothing could be added that would help";

    portals.gnomeVersion = version;
    WaylandKeyPermission gnome(Session::gnome);
    EXPECT_EQ(gnome.missingSteps(), (QList{Step::shortcuts, Step::pressing, Step::windows}));
    EXPECT_TRUE(await(gnome.take(Step::shortcuts)));
    EXPECT_TRUE(await(gnome.take(Step::pressing)));
    EXPECT_EQ(gnome.missingSteps(), QList{Step::windows});
    EXPECT_EQ(gnome.obstacle(), QString());
    EXPECT_TRUE(await(gnome.take(Step::windows)));
    EXPECT_TRUE(gnome.missingSteps().isEmpty());
    // Taking the step turns the empty list `@as []` into one with just this extension.
    EXPECT_EQ(readFile(lists.arg(u"enabled")).trimmed(), "['windows@quorin']");
    EXPECT_EQ(gnome.extensionProblem(), QString());

    // The portals now report another state, so the problem must show up although no step is
    // missing.
    portals.extensionState = 3;
    const WaylandKeyPermission newerGnome(Session::gnome);
    EXPECT_TRUE(waitUntil([&] { return !newerGnome.extensionProblem().isEmpty(); }));
    EXPECT_TRUE(newerGnome.missingSteps().isEmpty()) << "the user has already allowed it";

    // The extension is now in both lists, and being in the disabled one must win. Taking the step
    // removes its entry there and keeps that of the other extension.
    writeFile(lists.arg(u"disabled"), "['other@place', 'windows@quorin']");
    WaylandKeyPermission nextStart(Session::gnome);
    EXPECT_TRUE(waitUntil([&] { return nextStart.missingSteps() == QList{Step::windows}; }))
        << "users who turned the extension off can turn it back on";
    EXPECT_TRUE(await(nextStart.take(Step::windows)));
    EXPECT_TRUE(nextStart.missingSteps().isEmpty());
    EXPECT_EQ(readFile(lists.arg(u"disabled")).trimmed(), "['other@place']");

    const WaylandKeyPermission plasma(Session::plasma);
    EXPECT_EQ(plasma.obstacle(), QString());
    const QString kwin = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/kwinrc"_L1;
    writeFile(kwin, "[Windows]\nBorderlessMaximizedWindows=true\n\n[Xwayland]\nXwaylandEavesdrops=None\n");
    // The object was created before this file was written and before the variable below was set,
    // so it must look at both anew with each call.
    EXPECT_TRUE(plasma.obstacle().contains(u"Legacy X11 App Support"_s));
    qputenv("KDE_SESSION_VERSION", "5");
    EXPECT_TRUE(plasma.obstacle().contains(u"Plasma (X11)"_s));
    EXPECT_FALSE(WaylandKeyPermission(Session::otherWayland).obstacle().isEmpty());
}
