#include "platform/linux/x11/X11Keyboard.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <xcb/xtest.h>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

TEST(X11KeyboardTest, SeesAKeyThatIsPressedWhileItLearnsANewLayout)
{
    X11Keyboard& keyboard = X11Keyboard::shared();
    const quint8 shift = keyboard.code(XKB_KEY_Shift_L);
    X11Connection other;
    const auto send = [&other] { other.ask(xcb_get_input_focus_reply, xcb_get_input_focus(other.get())); };
    constexpr quint8 spareKey = 255;
    constexpr xcb_keysym_t symbol = XKB_KEY_F20;
    xcb_change_keyboard_mapping(other.get(), 1, spareKey, 1, &symbol);
    send();
    keyboard.lastTyped(); // reads what has happened so far
    QCoreApplication::sendPostedEvents();

    xcb_test_fake_input(other.get(), XCB_KEY_PRESS, shift, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
    send();
    EXPECT_EQ(keyboard.code(symbol), spareKey);
    EXPECT_TRUE(waitUntil([&] { return keyboard.isHeld(XKB_KEY_Shift_L); }));
    xcb_test_fake_input(other.get(), XCB_KEY_RELEASE, shift, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
    send();
}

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
