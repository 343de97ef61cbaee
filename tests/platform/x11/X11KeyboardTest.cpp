#include "platform/linux/x11/X11Keyboard.h"

#include <gtest/gtest.h>
#include <QProcess>

using namespace Qt::StringLiterals;

TEST(X11KeyboardTest, IsUnavailableInAWaylandSessionAndWithoutXTest)
{
    EXPECT_TRUE(X11Keyboard::shared().isAvailable());

    qputenv("WAYLAND_DISPLAY", "wayland-0");
    EXPECT_FALSE(X11Keyboard().isAvailable());
    qunsetenv("WAYLAND_DISPLAY");

    QProcess server;
    server.start(u"Xvfb"_s,
                 {u"-displayfd"_s, u"1"_s, u"-nolisten"_s, u"tcp"_s, u"-noreset"_s, u"-extension"_s, u"XTEST"_s});
    while (!server.canReadLine() && server.waitForReadyRead())
        ;
    qputenv("DISPLAY", ':' + server.readLine().trimmed());
    EXPECT_TRUE(X11Connection().isOpen());
    EXPECT_FALSE(X11Keyboard().isAvailable());
    server.terminate();
    server.waitForFinished();
}
