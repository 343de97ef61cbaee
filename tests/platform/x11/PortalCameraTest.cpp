/*
 * Checks that a window's picture is withheld while the desktop shows a notification, whether it
 * was there before the request or appears while the portal is at work. DesktopPortals answers with
 * an image file, ScriptedWorkspace supplies the window and its frame, and messages on the session
 * bus tell ShellWindows about notifications.
 */
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/WindowCamera.h"
#include "support/Await.h"
#include "support/DesktopPortals.h"
#include "support/ScriptedWorkspace.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(PortalCameraTest, TakesNoPictureOfNotifications)
{
    qputenv("XDG_SESSION_TYPE", "wayland");
    qputenv("XDG_CURRENT_DESKTOP", "GNOME");
    const SessionBus session;
    DesktopPortals portals;
    ASSERT_TRUE(portals.serve());
    ShellWindows::shared();
    const Application editor{.bundleIdentifier = u"editor"_s, .window = ShellWindows::firstNonX11Number + 1};
    auto windows = std::make_unique<ScriptedWorkspace>();
    windows->shown = {editor};
    windows->frame = QRect(0, 0, 40, 30);
    Workspace::install(std::move(windows));

    const auto show = [](bool hasNotification) {
        QDBusMessage call = QDBusMessage::createMethodCall(
            QDBusConnection::sessionBus().baseService(), u"/org/quorin/Windows"_s, u"org.quorin.Windows"_s, u"tell"_s);
        call.setArguments({uR"({"width": 100, "showsNotification": %1})"_s.arg(hasNotification ? u"true" : u"false")});
        QDBusConnection(u"portals' side"_s).send(call);
        // Sending doesn't wait for delivery, so the new state must have arrived before the test
        // goes on.
        return waitUntil([&] { return ShellWindows::shared().showsNotification() == hasNotification; });
    };
    const QTemporaryDir folder;
    bool appearsMeanwhile = false;
    portals.takePicture = [&] {
        // This runs in the middle of a request, after any check made before it.
        if (appearsMeanwhile)
            show(true);
        QImage screen(100, 100, QImage::Format_RGB32);
        screen.save(folder.filePath(u"screen.png"_s));
        return folder.filePath(u"screen.png"_s);
    };
    WindowCamera& camera = WindowCamera::shared();
    EXPECT_FALSE(await(camera.picture(editor)).isNull());
    ASSERT_TRUE(show(true));
    EXPECT_TRUE(await(camera.picture(editor)).isNull());
    // Otherwise the old notification would explain the last empty picture.
    ASSERT_TRUE(show(false));
    appearsMeanwhile = true;
    EXPECT_TRUE(await(camera.picture(editor)).isNull());
}
