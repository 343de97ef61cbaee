/*
 * Follows a Wayland window and an X11 terminal through WaylandWorkspace: the first is shown, loses
 * the focus to the second, is activated again and is closed. The Application noted at the start
 * serves as the handle for all later calls, even after its window is gone. Window reports arrive
 * with a delay, so most steps wait for them.
 */
#include "platform/linux/wayland/WaylandWorkspace.h"
#include "platform/linux/x11/X11Connection.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>
#include <QProcess>

using namespace Qt::StringLiterals;

// Uses KWin itself, which runs Quorin's script.
TEST(PlasmaWindowsTest, TracksAndRestoresTheActiveWindow)
{
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    WaylandWorkspace workspace(X11Connection::shared(), ShellWindows::shared());
    const auto front = [&] { return workspace.frontmostApplication().value_or(Application()); };
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isAvailable(); }));

    QPlainTextEdit letter;
    letter.setWindowTitle(u"Letter"_s);
    letter.show();
    // Compares only the beginning, as Qt may add the application's name to a title.
    ASSERT_TRUE(waitUntil([&] { return workspace.windowTitle(front()).startsWith(u"Letter"); }));
    const Application application = front();
    EXPECT_EQ(application.processId, QCoreApplication::applicationPid());
    EXPECT_FALSE(workspace.geometry(application).isEmpty());

    QProcess terminal;
    terminal.start(u"xterm"_s, QStringList()); // an X11 program
    ASSERT_TRUE(waitUntil([&] { return front().kind == ApplicationKind::terminal; }));
    EXPECT_LT(front().window, ShellWindows::firstNonX11Number);
    // KWin may not have reported it yet.
    EXPECT_TRUE(await(workspace.activate(application)));
    EXPECT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    // The list starts with the window used last, so the terminal moves to second place. For a
    // missing entry, value() gives a default Application instead of failing.
    EXPECT_TRUE(waitUntil([&] { return workspace.shownApplications().value(0).window == application.window; }));
    EXPECT_EQ(workspace.shownApplications().value(1).kind, ApplicationKind::terminal);

    letter.close();
    EXPECT_TRUE(waitUntil([&] { return workspace.windowTitle(application).isEmpty(); }));
    // The title has become empty by now, so the workspace knows that the window is gone, and
    // activating it has to report failure.
    EXPECT_FALSE(await(workspace.activate(application)));
    terminal.kill();
    terminal.waitForFinished();
}
