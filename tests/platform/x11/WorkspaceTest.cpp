#include "platform/Workspace.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QWidget>

using namespace Qt::StringLiterals;

TEST(WorkspaceTest, ActivatesHiddenAndMinimizedWindows)
{
    Workspace& workspace = Workspace::shared();
    const auto frontWindow = [&] {
        const auto application = workspace.frontmostApplication();
        return application ? application->window : 0;
    };
    QWidget target;
    target.show();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == target.winId(); }));
    const Application application = *workspace.frontmostApplication();
    EXPECT_EQ(application.processId, QCoreApplication::applicationPid());

    QWidget other;
    other.show();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == other.winId(); }));
    EXPECT_TRUE(await(workspace.activate(application)));
    EXPECT_TRUE(waitUntil([&] { return workspace.shownApplications().value(1).window == other.winId(); }));

    // It's raised without getting the keyboard, and only on the desktop that the user sees.
    other.activateWindow();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() == other.winId(); }));
    EXPECT_TRUE(await(workspace.raise(target.winId())));
    EXPECT_EQ(workspace.shownApplications().value(0).window, target.winId());
    EXPECT_EQ(frontWindow(), other.winId());
    QProcess::execute(u"xdotool"_s, {u"set_desktop"_s, u"1"_s});
    EXPECT_FALSE(await(workspace.raise(target.winId())));
    EXPECT_TRUE(await(workspace.activate(application)));

    target.showMinimized();
    ASSERT_TRUE(waitUntil([&] { return frontWindow() != target.winId(); }));
    EXPECT_TRUE(waitUntil([&] { return workspace.shownApplications().size() == 1; }));
    EXPECT_TRUE(await(workspace.activate(application)));

    QProcess::execute(u"xdotool"_s, {u"set_desktop"_s, u"1"_s});
    const quint32 emptyDesktop = workspace.desktop().value();
    EXPECT_TRUE(await(workspace.activate(application)));
    workspace.showDesktop(emptyDesktop);
    EXPECT_TRUE(
        waitUntil([&] { return workspace.desktop() == emptyDesktop && workspace.shownApplications().isEmpty(); }));

    target.close();
    other.activateWindow();
    turnEventLoop(); // now Qt tells the X server
    EXPECT_FALSE(await(workspace.activate(application)));
}
