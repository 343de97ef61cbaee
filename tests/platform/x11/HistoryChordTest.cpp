/*
 * Checks that the shortcut Super + Shift + V is reported once per press and that its letter
 * doesn't reach the active window. Keystrokes come from Fingers, the chord listens on an X
 * connection of its own, and a focused field collects what gets through. claim() fails while
 * another connection holds the shortcut, and the last test depends on that.
 */
#include "platform/linux/x11/LinuxHistoryChord.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QLineEdit>
#include <xkbcommon/xkbcommon-keysyms.h>

using namespace Qt::StringLiterals;

class HistoryChordTest : public testing::Test
{
protected:
    void SetUp() override
    {
        QObject::connect(&chord, &HistoryChord::pressed, [this] { ++presses; });
        field.show();
        ASSERT_TRUE(waitUntil([&] { return field.hasFocus(); }));
    }

    void type(std::initializer_list<const char*> keys)
    {
        fingers.press(keys);
        fingers.release();
    }

    /// What the active application has received. A last keystroke shows that everything before it has arrived.
    QString typed()
    {
        type({"1"});
        EXPECT_TRUE(waitUntil([&] { return field.text().endsWith(u'1'); }));
        return field.text().chopped(1);
    }

    // Declared before the chord, so that it's destroyed after it.
    X11Connection server;
    LinuxHistoryChord chord{X11Keyboard::shared(), server};
    Fingers fingers;
    QLineEdit field;
    int presses = 0;
};

TEST_F(HistoryChordTest, TriggersOnceEvenWithCapsLock)
{
    ASSERT_TRUE(chord.claim());
    const quint32 areRepeated = XCB_AUTO_REPEAT_MODE_ON;
    xcb_change_keyboard_control(server.get(), XCB_KB_AUTO_REPEAT_MODE, &areRepeated);
    fingers.press({"Super_L", "Shift_L", "v"});
    ASSERT_TRUE(waitUntil([&] { return presses > 0; }));
    EXPECT_TRUE(staysSo([&] { return presses == 1; }, 800ms)) << "the X server repeats the key after 660 ms";
    fingers.release();
    // Caps on, Num on, Caps off, Num off: the shortcut is tried in all four combinations, because
    // an X grab for certain modifiers doesn't apply when a lock is on as well. With the first
    // press, that makes five.
    for (const char* lock : {"Caps_Lock", "Num_Lock", "Caps_Lock", "Num_Lock"}) {
        type({lock});
        type({"Shift_R", "Super_L", "v"});
    }
    // Without Super, the letter has to come through.
    type({"Shift_L", "v"});
    EXPECT_EQ(typed(), u"V"_s);
    EXPECT_TRUE(waitUntil([&] { return presses >= 5; }));
    EXPECT_EQ(presses, 5);
}

TEST_F(HistoryChordTest, TypesNothingWhenTheDesktopUsesSuper)
{
    X11Connection desktop;
    xcb_connection_t* const line = desktop.get();
    const quint8 super = X11Keyboard::shared().code(XKB_KEY_Super_L);
    const quint8 shift = X11Keyboard::shared().code(XKB_KEY_Shift_L);
    xcb_grab_key(line, false, desktop.root(), XCB_MOD_MASK_ANY, super, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_SYNC);
    desktop.synchronize();
    int handedOn = 0;
    QObject::connect(&desktop, &X11Connection::received, [&](const xcb_generic_event_t* event) {
        const auto* const key = reinterpret_cast<const xcb_key_press_event_t*>(event);
        const bool isHeld = key->detail == super || key->detail == shift;
        handedOn += !isHeld;
        // The synchronous grab freezes the keyboard at an event. After a modifier, it goes on to
        // the next event and freezes again, but V is replayed as if the desktop had no grab, which
        // lets the chord get it.
        xcb_allow_events(line, isHeld ? XCB_ALLOW_SYNC_KEYBOARD : XCB_ALLOW_REPLAY_KEYBOARD, key->time);
        xcb_flush(line);
    });
    fingers.press({"Super_L", "Shift_L"});
    EXPECT_TRUE(staysSo([&] { return presses == 0; }, 50ms));
    fingers.press({"v"});
    ASSERT_TRUE(waitUntil([&] { return presses > 0 && handedOn > 0; }));
    fingers.release();
    EXPECT_EQ(typed(), QString());
}

TEST_F(HistoryChordTest, ClaimsTheShortcutOnceItIsFree)
{
    {
        X11Connection desktopsServer;
        LinuxHistoryChord desktops(X11Keyboard::shared(), desktopsServer);
        ASSERT_TRUE(waitUntil([&] { return desktops.claim(); }));
        EXPECT_FALSE(chord.claim());
        type({"Super_L", "Shift_L", "v"});
        EXPECT_TRUE(await(happened(&desktops, &HistoryChord::pressed, patience)));
        EXPECT_EQ(typed(), QString());
        EXPECT_EQ(presses, 0);
    }
    // Leaving the block closes the other connection, which ends its grab.
    EXPECT_TRUE(waitUntil([&] { return chord.claim(); }));
}
