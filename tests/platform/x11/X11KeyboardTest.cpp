#include "platform/linux/x11/X11Keyboard.h"

#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QKeyEvent>
#include <QProcess>
#include <QWidget>
#include <thread>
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
    EXPECT_TRUE(waitUntil([&] { return keyboard.isHeld({XKB_KEY_Shift_L}); }));
    xcb_test_fake_input(other.get(), XCB_KEY_RELEASE, shift, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
    send();
}

namespace {
struct Copies : QWidget
{
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() == Qt::Key_Insert)
            modifiers += event->modifiers();
    }
    QList<Qt::KeyboardModifiers> modifiers;
};
} // namespace

TEST(X11KeyboardTest, StrikesWithoutTheShiftOfACapitalLetterThatIsTypedJustThen)
{
    Copies window;
    window.show();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    const std::jthread typing([](const std::stop_token& stop) {
        for (Fingers fingers; !stop.stop_requested(); std::this_thread::sleep_for(1ms))
            fingers.tap("Shift_L");
    });
    constexpr int strikes = 100;
    for (int i = 0; i < strikes; ++i) {
        X11Keyboard::shared().strike(XKB_KEY_Control_L, XKB_KEY_Insert);
        turnEventLoop();
    }
    EXPECT_TRUE(waitUntil([&] { return window.modifiers.size() == strikes; }));
    EXPECT_EQ(window.modifiers.count(Qt::ControlModifier), strikes);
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
