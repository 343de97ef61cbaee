/*
 * Moves a window with xdotool, as a user would drag it, and checks that it reopens there, unless
 * that place is off the screen.
 */
#include "support/Await.h"
#include "ui/windows/WindowController.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QScreen>

using namespace Qt::StringLiterals;

TEST(WindowPlaceTest, ReopensWhereTheUserMovedIt)
{
    struct Window : WindowController
    {
        Window() : WindowController(u"test"_s, {300, 200}) {}
    } window;
    window.showWindow();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    const QPoint before = window.pos();
    QProcess::execute(u"xdotool"_s, {u"windowmove"_s, QString::number(window.winId()), u"333"_s, u"222"_s});
    // The move arrives asynchronously, and a window manager may adjust it, so the position is read
    // back instead of expecting 333, 222.
    ASSERT_TRUE(waitUntil([&] { return window.pos() != before; }));
    const QPoint newPosition = window.pos();

    window.close();
    window.showWindow();
    EXPECT_TRUE(staysSo([&] { return window.pos() == newPosition; }, 500ms));

    window.close();
    window.move(window.screen()->geometry().right() - 50, 100); // as if a monitor on the right had been unplugged
    window.showWindow();
    EXPECT_TRUE(staysSo([&] { return window.screen()->geometry().contains(window.frameGeometry()); }, 500ms));
}
