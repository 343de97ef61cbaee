/*
 * Lets a pointer watcher run in what looks like a GNOME session on Wayland, where the test itself
 * plays the shell on the session bus. The shell's reports set the position first, then a faked
 * click on the X server has to override it, and a later report has to override the click. So the
 * newest source wins, whichever it is.
 */
#include "platform/linux/wayland/WaylandPointerWatcher.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <xcb/xtest.h>

using namespace Qt::StringLiterals;

TEST(WaylandPointerWatcherTest, KnowsWhereAClickWasBeforeTheShellReportsThePointer)
{
    qputenv("XDG_SESSION_TYPE", "wayland");
    qputenv("XDG_CURRENT_DESKTOP", "GNOME");
    const SessionBus session;
    auto shell = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"shell"_s);
    ASSERT_TRUE(shell.registerService(u"org.gnome.Shell"_s));
    ShellWindows& windows = ShellWindows::shared();
    WaylandPointerWatcher watcher(X11Connection::shared(), windows);
    const auto report = [&](const QString& method, const QString& data) {
        QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, u"/org/quorin/Windows"_s,
                                                           u"org.quorin.Windows"_s, method);
        call.setArguments({data});
        shell.send(call);
    };
    report(u"tell"_s, uR"({"windows": []})"_s);
    report(u"point"_s, u"[20, 30]"_s);
    ASSERT_TRUE(waitUntil([&] { return watcher.position() == QPoint(20, 30); }));

    QPoint pressedAt;
    // The position is read inside the handler, as it has to be right when the signal arrives:
    // (400, 300), though the shell last reported (20, 30).
    QObject::connect(&watcher, &PointerWatcher::pressed, &watcher, [&] { pressedAt = watcher.position(); });
    X11Connection mouse;
    xcb_test_fake_input(mouse.get(), XCB_MOTION_NOTIFY, 0, 0, mouse.root(), 400, 300, 0);
    for (const uint8_t event : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE})
        xcb_test_fake_input(mouse.get(), event, XCB_BUTTON_INDEX_1, 0, XCB_NONE, 0, 0, 0);
    // XCB only buffers requests, so without the flush the click might never leave this process.
    xcb_flush(mouse.get());
    EXPECT_TRUE(waitUntil([&] { return pressedAt == QPoint(400, 300); }));

    report(u"point"_s, u"[50, 60]"_s);
    EXPECT_TRUE(waitUntil([&] { return watcher.position() == QPoint(50, 60); }));
}
