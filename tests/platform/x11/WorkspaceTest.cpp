/*
 * Checks how the workspace finds, activates and raises windows, with real windows under a running
 * window manager. The first test takes two widgets through being covered, on another desktop,
 * minimized and closed, and each step starts from the state that the previous one left. The second
 * test starts another process and checks which kind of application its command suggests. Changes
 * reach the workspace with a delay, so conditions are awaited before the next step relies on them.
 */
#include "platform/Workspace.h"
#include "base/Files.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QTemporaryDir>
#include <QWidget>

using namespace Qt::StringLiterals;

TEST(WorkspaceTest, ActivatesHiddenAndMinimizedWindows)
{
    Workspace& workspace = Workspace::shared();
    // Gives 0 if no application is in front, so that an empty desktop can be compared like a
    // window ID.
    const auto frontWindow = [&] {
        const auto application = workspace.frontmostApplication();
        return application ? application->window : 0;
    };
    QWidget target;
    target.show();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == target.winId(); }));
    // A copy, which still describes the target when another window is in front.
    const Application application = *workspace.frontmostApplication();
    EXPECT_EQ(application.processId, QCoreApplication::applicationPid());

    QWidget other;
    other.show();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == other.winId(); }));
    EXPECT_TRUE(await(workspace.activate(application)));
    // The list runs from front to back: the target is now at 0 and the other window at 1. If the
    // list is too short, value() gives an empty application and the check fails without a crash.
    EXPECT_TRUE(waitUntil([&] { return workspace.shownApplications().value(1).window == other.winId(); }));

    const auto showEmptyDesktop = [&] {
        workspace.showDesktop(1);
        ASSERT_TRUE(waitUntil([&] { return workspace.desktop() == 1 && frontWindow() == 0; }));
        EXPECT_TRUE(workspace.shownApplications().isEmpty());
    };

    // It's raised without getting the keyboard, and only on the desktop that the user sees.
    other.activateWindow();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == other.winId(); }));
    EXPECT_TRUE(await(workspace.raise(target.winId())));
    EXPECT_EQ(workspace.shownApplications().value(0).window, target.winId());
    EXPECT_EQ(frontWindow(), other.winId());
    showEmptyDesktop();
    EXPECT_FALSE(await(workspace.raise(target.winId())));
    // Activating works from the same empty desktop on which raising has just failed.
    EXPECT_TRUE(await(workspace.activate(application)));

    target.showMinimized();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() != target.winId(); }));
    EXPECT_TRUE(waitUntil([&] { return workspace.shownApplications().size() == 1; }));
    EXPECT_TRUE(await(workspace.activate(application)));

    showEmptyDesktop();
    EXPECT_TRUE(await(workspace.activate(application)));
    showEmptyDesktop();

    target.close();
    other.activateWindow();
    turnEventLoop(); // now Qt tells the X server
    EXPECT_FALSE(await(workspace.activate(application)));
}

TEST(WorkspaceTest, RecognizesAProgramWithoutAWindowClassByItsCommand)
{
    const QTemporaryDir folder;
    const QString script = folder.filePath(u"idle"_s);
    const QString program = folder.filePath(u"pidgin"_s);
    QFile::copy(u"/usr/bin/python3"_s, program);
    // XCreateSimpleWindow sets no WM_CLASS, so the window itself doesn't tell its program.
    // Python's ctypes takes results for int unless told otherwise, which would cut the display's
    // pointer to 32 bits.
    writeFile(script, R"(#!/usr/bin/python3 -s
import ctypes, time
x = ctypes.CDLL("libX11.so.6")
x.XOpenDisplay.restype = ctypes.c_void_p
display = ctypes.c_void_p(x.XOpenDisplay(None))
x.XMapWindow(display, x.XCreateSimpleWindow(display, x.XDefaultRootWindow(display), 0, 0, 50, 50, 0, 0, 0))
x.XFlush(display)
time.sleep(60)
)");
    // The same script runs twice. First a copy of Python called pidgin gets it as an argument, and
    // the program's name decides. Then the script is the command, and its own name, idle, decides,
    // although Python runs it.
    for (const auto& [command, arguments, kind] :
         {std::tuple(program, QStringList(script), ApplicationKind::message), {script, {}, ApplicationKind::editor}}) {
        QFile::setPermissions(script, QFile::ReadOwner | (command == script ? QFile::ExeOwner : QFile::ReadUser));
        QProcess process;
        process.start(command, arguments);
        EXPECT_TRUE(waitUntil([kind] {
            return Workspace::shared().frontmostApplication().value_or(Application()).kind == kind;
        })) << qPrintable(command);
        // Otherwise the window would stay for the rest of the script's 60 seconds and could be in
        // front during the next case.
        process.kill();
        process.waitForFinished();
    }
}
