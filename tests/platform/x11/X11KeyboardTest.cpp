/*
 * Checks the X11 keyboard against a real X server: it has to notice the user's keys, tell them
 * from its own, and press shortcuts that arrive with exactly the intended modifiers. The user's
 * part is played through other connections to the server, from a thread or with XTEST. Small
 * widgets receive the keys and record them or react to them. Held keys and Sticky Keys are state
 * of the server, which outlasts a test, so the tests undo them at the end. The last test starts a
 * second server without XTEST, on which the keyboard has to say that it's unavailable.
 */
#include "platform/linux/x11/X11Keyboard.h"

#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QKeyEvent>
#include <QProcess>
#include <QWidget>
#include <thread>
// The word is reserved in C++, but the XCB header uses it as a field's name. The macro comes after
// the C++ headers and is removed at once, because their constructors need the real keyword.
#define explicit explicitFields // a name in C
#include <xcb/xkb.h>
#undef explicit
#include <xcb/xtest.h>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

TEST(X11KeyboardTest, DetectsKeysWhileTheLayoutChanges)
{
    X11Keyboard& keyboard = X11Keyboard::shared();
    const quint8 shift = keyboard.code(XKB_KEY_Shift_L);
    X11Connection other;
    // The highest keycode that X allows.
    constexpr quint8 spareKey = 255;
    constexpr xcb_keysym_t symbol = XKB_KEY_F20;
    xcb_change_keyboard_mapping(other.get(), 1, spareKey, 1, &symbol);
    other.synchronize();
    keyboard.lastTyped(); // processes earlier events
    QCoreApplication::sendPostedEvents();

    xcb_test_fake_input(other.get(), XCB_KEY_PRESS, shift, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
    // The server has handled the press when this returns, so the event is already on its way when
    // code() looks up the new layout. That lookup mustn't lose it.
    other.synchronize();
    EXPECT_EQ(keyboard.code(symbol), spareKey);
    EXPECT_TRUE(waitUntil([&] { return keyboard.isHeld({XKB_KEY_Shift_L}); }));
    // The server would keep Shift down for the following tests.
    xcb_test_fake_input(other.get(), XCB_KEY_RELEASE, shift, XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
    other.synchronize();
}

namespace {
Application front()
{
    return Workspace::shared().frontmostApplication().value_or(Application());
}

/// Closes when Enter is pressed, and keeps Quorin busy until another window has the keyboard.
struct Question : QWidget
{
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->key() != Qt::Key_Return)
            return;
        close();
        // Blocks the thread that handles events, so that keys for this window are still waiting
        // when the next one is already in front.
        while (front().window == winId())
            std::this_thread::sleep_for(1ms);
    }
};
} // namespace

TEST(X11KeyboardTest, AttributesKeysToTheRightWindow)
{
    X11Keyboard& keyboard = X11Keyboard::shared();
    QProcess other;
    other.start(u"xterm"_s, {});
    ASSERT_TRUE(waitUntil([&] { return front().kind == ApplicationKind::terminal; }));
    const quint32 terminal = front().window;
    Question question;
    question.show();
    ASSERT_TRUE(waitUntil([&] { return front().window == question.winId() && question.isActiveWindow(); }));

    // The second key arrives after Quorin has read the keyboard's events, but before it reads those of its windows.
    Fingers fingers;
    // Runs from the event loop, after the "a" has been tapped. The sleep keeps this thread from
    // reading events while the Return arrives, which then closes the question.
    QTimer::singleShot(1ms, [&] {
        fingers.tap("Return");
        std::this_thread::sleep_for(20ms);
    });
    fingers.tap("a");
    std::this_thread::sleep_for(20ms);
    ASSERT_TRUE(waitUntil([&] { return front().window == terminal; }));
    // A time point without a value means that the terminal was never touched: both keys belong to
    // the question, although the terminal is in front by now.
    EXPECT_EQ(keyboard.selections().lastTouched(terminal, false), std::chrono::steady_clock::time_point());
    other.kill();
    other.waitForFinished();
}

TEST(X11KeyboardTest, IgnoresItsOwnKeysInRemoteSessions)
{
    X11Keyboard& keyboard = X11Keyboard::shared();
    X11Connection desktop;
    // Presses or releases Ctrl as the user would, through another connection, and tells whether
    // the keyboard noticed it in time.
    const auto hold = [&](bool isHeld) {
        xcb_test_fake_input(desktop.get(), isHeld ? XCB_KEY_PRESS : XCB_KEY_RELEASE, keyboard.code(XKB_KEY_Control_L),
                            XCB_CURRENT_TIME, XCB_NONE, 0, 0, 0);
        xcb_flush(desktop.get());
        return waitUntil([&] { return keyboard.isHeld({XKB_KEY_Control_L}) == isHeld; });
    };
    ASSERT_TRUE(hold(true));
    const auto typed = keyboard.lastTyped();
    for (int pastes = 0; pastes < 2; ++pastes)
        keyboard.pressAndRelease({XKB_KEY_Control_L, XKB_KEY_v});
    // The time is still that of the user's own Ctrl, so the two shortcuts weren't taken for
    // typing.
    EXPECT_EQ(keyboard.lastTyped(), typed);
    EXPECT_TRUE(hold(false));
}

namespace {
// Records the modifiers of each Insert. Other keys are ignored, so tapping a modifier alone adds
// nothing.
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

TEST(X11KeyboardTest, PressesShortcutsWithoutTheUsersModifiers)
{
    Copies window;
    window.show();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    // Taps modifiers all the time while the shortcuts are pressed. At the end of the test, the
    // thread is asked to stop and joined before the window goes, as it was declared later.
    const std::jthread typing([](const std::stop_token& stop) {
        for (Fingers fingers; !stop.stop_requested(); std::this_thread::sleep_for(1ms)) {
            for (const char* key : {"Shift_L", "Control_L", "Alt_L", "Super_L"})
                fingers.tap(key);
        }
    });
    constexpr int strikes = 50;
    for (int i = 0; i < strikes; ++i) {
        X11Keyboard::shared().pressAndRelease({XKB_KEY_Control_L, XKB_KEY_Insert});
        turnEventLoop();
    }
    // The size shows that no Insert was lost or doubled, and the count that each came with Ctrl
    // alone: Ctrl+Shift would be another value and wouldn't be counted.
    EXPECT_TRUE(waitUntil([&] { return window.modifiers.size() == strikes; }));
    EXPECT_EQ(window.modifiers.count(Qt::ControlModifier), strikes);
}

// Sticky Keys holds a modifier for the next key, or for all keys if it was pressed twice.
TEST(X11KeyboardTest, PressesShortcutsWithStickyKeys)
{
    X11Connection settings;
    // The server refuses XKB requests from a connection that hasn't asked for the extension first.
    settings.ask(xcb_xkb_use_extension_reply, xcb_xkb_use_extension(settings.get(), 1, 0));
    const auto setStickyKeys = [&](bool isOn) {
        constexpr quint16 locksAfterTwoTaps = 1 << 7;
        constexpr quint32 stickyKeys = XCB_XKB_BOOL_CTRL_STICKY_KEYS;
        constexpr quint8 keys[32]{};
        // Of the three masks, the first names the control to switch, the second gives its new
        // state, and the third makes the server take the options for it too. Other controls stay
        // as they are.
        xcb_xkb_set_controls(settings.get(), XCB_XKB_ID_USE_CORE_KBD, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, locksAfterTwoTaps,
                             stickyKeys, isOn ? stickyKeys : 0, stickyKeys, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
                             keys);
        settings.synchronize();
    };
    Copies window;
    window.show();
    ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    setStickyKeys(true);
    Fingers fingers;
    // Gives the modifiers of the first Insert that arrives after the call, as those of earlier
    // ones are cleared.
    const auto modifiers = [&](const std::function<void()>& pressInsert) {
        window.modifiers.clear();
        pressInsert();
        EXPECT_TRUE(waitUntil([&] { return !window.modifiers.isEmpty(); }));
        return window.modifiers.value(0);
    };
    const auto copy = [] { X11Keyboard::shared().pressAndRelease({XKB_KEY_Control_L, XKB_KEY_Insert}); };
    const auto tapInsert = [&] { fingers.tap("Insert"); };

    fingers.press({"Control_R", "Shift_L"});
    EXPECT_EQ(modifiers(copy), Qt::ControlModifier);
    fingers.release();
    // The released modifiers are still latched for the next key. The shortcut has to come without
    // Shift, and the Insert after it shows that nothing stays latched.
    EXPECT_EQ(modifiers(copy), Qt::ControlModifier);
    EXPECT_EQ(modifiers(tapInsert), Qt::NoModifier);

    // Two taps lock Shift. The shortcut has to get around the lock without ending it, so the
    // user's next Insert still has Shift.
    fingers.tap("Shift_L");
    fingers.tap("Shift_L");
    EXPECT_EQ(modifiers(copy), Qt::ControlModifier);
    EXPECT_EQ(modifiers(tapInsert), Qt::ShiftModifier) << "the user has locked it";
    // A third tap removes the lock.
    fingers.tap("Shift_L");
    setStickyKeys(false);
}

TEST(X11KeyboardTest, IsUnavailableWithoutXTest)
{
    // Asked before DISPLAY changes, as the shared keyboard belongs to the usual server.
    EXPECT_TRUE(X11Keyboard::shared().isAvailable());

    QProcess server;
    // With -displayfd 1, Xvfb picks a free display itself and writes its number to the standard
    // output.
    server.start(u"Xvfb"_s,
                 {u"-displayfd"_s, u"1"_s, u"-nolisten"_s, u"tcp"_s, u"-noreset"_s, u"-extension"_s, u"XTEST"_s});
    // Waits for the whole line with the number, but also ends if the server fails or stays silent.
    // Then the connection below doesn't open, and the test fails.
    while (!server.canReadLine() && server.waitForReadyRead())
        ;
    qputenv("DISPLAY", ':' + server.readLine().trimmed());
    // Shows that the server works, so that only the lack of XTEST can explain the next result.
    EXPECT_TRUE(X11Connection().isOpen());
    EXPECT_FALSE(X11Keyboard().isAvailable());
    server.terminate();
    server.waitForFinished();
}
