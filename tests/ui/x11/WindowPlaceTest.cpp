#include "support/Await.h"
#include "ui/windows/WindowController.h"

#include <gtest/gtest.h>
#include <QProcess>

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
    ASSERT_TRUE(waitUntil([&] { return window.pos() != before; }));
    const QPoint newPosition = window.pos();

    window.close();
    window.showWindow();
    EXPECT_TRUE(staysSo([&] { return window.pos() == newPosition; }, 500ms));
}
